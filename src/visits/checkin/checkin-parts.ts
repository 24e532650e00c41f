import { FormsModule } from '@angular/forms';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { DayEnd } from '../../shared/attendance/day-end';
import { MarkDay } from '../../shared/attendance/mark-day';
import { WorkingDay } from '../../shared/attendance/working-day';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { CurrentParty } from '../../shared/party/current-party';
import { BusyDirective } from '../../shared/controls/busy.directive';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { FormFootComponent } from '../../shared/form/form-foot.component';
import { LocateButtonComponent } from '../../shared/party/locate-button.component';
import { PartyPosition } from '../../shared/party/party-position';
import { PaymentFieldsComponent } from '../../shared/payment/payment-fields.component';
import { PhotoFieldComponent } from '../../shared/photo/photo-field.component';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { CheckinLists } from './checkin-lists';
import { CheckinParty } from './checkin-party';
import { CheckinSaving } from './checkin-saving';
import { LeadBell } from './lead-bell';
import { VisitButtons } from './visit-buttons';
import { VisitFollowupComponent } from '../visit-followup.component';

/** What the template of both check-in pages uses. */
export const checkinParts = [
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
  PaymentFieldsComponent,
  PhotoFieldComponent,
  VisitFollowupComponent,
];
/** What each of them has to itself. */
export const checkinServices = [
  CheckinLists,
  CheckinParty,
  CheckinSaving,
  CurrentParty,
  DayEnd,
  LeadBell,
  MarkDay,
  PartyPosition,
  UnsavedForm,
  VisitButtons,
  WorkingDay,
];
