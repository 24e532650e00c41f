import { JsonPipe, KeyValuePipe } from '@angular/common';
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { UserService } from '../../session/user/user.service';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { Overlays } from '../../shared/picker/overlays.service';
import { Sample } from './sample';
import { samples } from './samples';

/** Opens every shared list and panel with sample rows. Only a development build has it. */
@Component({
  selector: 'app-gallery',
  imports: [FieldComponent, FormsModule, IconButtonComponent, IonContent, JsonPipe, KeyValuePipe],
  template: `
    <ion-content class="ion-padding">
      <output>{{ result | json }}</output>
      <h2>Controls</h2>
      <div class="form">
        <label appField="Typed" icon="create-outline" class="half"><input [(ngModel)]="typed" /></label>
        <label appField="Wanted by Save" icon="star" needed class="half"><input [(ngModel)]="typed" /></label>
        <label appField="With an example"><input placeholder="eg. 2000" [(ngModel)]="typed" /></label>
        <label appField="Several lines" icon="document-text-outline" class="text">
          <textarea [(ngModel)]="typed"></textarea>
        </label>
        <button appField="Picked" icon="person-outline" class="half" (click)="typed = typed ? '' : 'RAVI'">
          <output>{{ typed }}</output>
        </button>
        <button appField="Refused as it stands" icon="flag-outline" class="half wanted"><output></output></button>
        <div><button appIconButton="Refresh" icon="refresh-outline" (click)="typed = ''"></button></div>
      </div>
      @for (group of samples | keyvalue; track group.key) {
        <h2>{{ group.key }}</h2>
        @for (sample of group.value; track sample.name) {
          <button class="chip" type="button" (click)="open(sample, $event)">{{ sample.name }}</button>
        }
      }
    </ion-content>
  `,
})
export class GalleryPage {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  protected readonly samples = samples;
  protected result: unknown;
  protected typed = '';

  async open({ set, modal, props, panel, route, state }: Sample, event: Event): Promise<void> {
    await set?.(this.user);
    if (route) await this.user.navCtrl.navigateForward(route, { state });
    else if (panel) this.result = await this.overlays.panel(panel, event, props);
    else if (modal) this.result = await this.overlays.modal(modal, props);
  }
}
