import { FormsModule } from '@angular/forms';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { BusyDirective } from '../../shared/controls/busy.directive';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { FormFootComponent } from '../../shared/form/form-foot.component';
import { LocateButtonComponent } from '../../shared/party/locate-button.component';
import { PartyPosition } from '../../shared/party/party-position';
import { MarkDirective } from '../../shared/table/mark.directive';
import { PhotoFieldComponent } from '../../shared/photo/photo-field.component';
import { SearchFieldComponent } from '../../shared/search-field/search-field.component';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { CheckoutSaving } from './checkout-saving';
import { OpenList } from './open-list';
import { VisitFollowupComponent } from '../visit-followup.component';

/** What the template of both check-out pages uses. */
export const checkoutParts = [
  BottomBarComponent,
  BusyDirective,
  FormsModule,
  IonButtons,
  IonContent,
  IonHeader,
  FieldComponent,
  IconComponent,
  IconButtonComponent,
  IonToolbar,
  FormFootComponent,
  LocateButtonComponent,
  MarkDirective,
  PhotoFieldComponent,
  VisitFollowupComponent,
  SearchFieldComponent,
];
/** What each of them has to itself. */
export const checkoutServices = [CheckoutSaving, OpenList, PartyPosition, UnsavedForm];
