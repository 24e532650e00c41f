import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { formParts } from '../../shared/form/form-parts';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { LocateButtonComponent } from '../../shared/party/locate-button.component';
import { PartyPosition } from '../../shared/party/party-position';
import { MarkDirective } from '../../shared/table/mark.directive';
import { PhotoFieldComponent } from '../../shared/photo/photo-field.component';
import { SearchFieldComponent } from '../../shared/search-field/search-field.component';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { CheckoutSaving } from './checkout-saving';
import { OpenList } from './open-list';
import { VisitFollowupComponent } from '../visit-followup.component';

/** The imports of the template that both check-out pages share. */
export const checkoutParts = [
  ...formParts,
  BottomBarComponent,
  IonButtons,
  IonContent,
  IonHeader,
  IonToolbar,
  LocateButtonComponent,
  MarkDirective,
  PhotoFieldComponent,
  VisitFollowupComponent,
  SearchFieldComponent,
];
/** Each check-out page has its own instances of these services. */
export const checkoutServices = [CheckoutSaving, OpenList, PartyPosition, UnsavedForm];
