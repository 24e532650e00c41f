import { Component, inject, input, model, output } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { openAddress } from '../../platform/windows';
import { UserService } from '../../session/user/user.service';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { LocateButtonComponent } from '../../shared/party/locate-button.component';
import { ComplaintDetails } from '../detail-fields/complaint-details';

/** The bar of a complaint's or a project's form, with the tabs between the form and its details. */
@Component({
  selector: 'app-work-bar',
  imports: [IconButtonComponent, IonButtons, IonHeader, IonToolbar, LocateButtonComponent],
  templateUrl: './work-bar.component.html',
  styleUrl: './work-bar.component.scss',
})
export class WorkBarComponent {
  protected readonly user = inject(UserService);
  protected readonly details = inject(ComplaintDetails);

  readonly heading = input.required<string>();
  readonly detail = input('');
  readonly hasSop = input(false);
  readonly segment = model.required<'basic' | 'detail'>();
  /** Whether complaints of this type have no details. */
  readonly isPlain = input(false);
  readonly cleared = output();

  protected openxls(): void {
    openAddress(this.user.soplink);
  }
}
