import { JsonPipe, KeyValuePipe } from '@angular/common';
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../../shared/overlays.service';
import { Sample } from './sample';
import { samples } from './samples';

/** Opens every shared list and panel with sample rows. Only a development build has it. */
@Component({
  selector: 'app-gallery',
  imports: [IonContent, JsonPipe, KeyValuePipe],
  template: `
    <ion-content class="ion-padding">
      <output>{{ result | json }}</output>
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

  async open({ set, modal, props, panel, route, state }: Sample, event: Event): Promise<void> {
    await set?.(this.user);
    if (route) await this.user.navCtrl.navigateForward(route, { state });
    else if (panel) this.result = await this.overlays.panel(panel, event, props);
    else if (modal) this.result = await this.overlays.modal(modal, props);
  }
}
