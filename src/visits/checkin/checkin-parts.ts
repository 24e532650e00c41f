import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { formParts } from '../../shared/form/form-parts';
import { DayEnd } from '../../shared/attendance/day-end';
import { MarkDay } from '../../shared/attendance/mark-day';
import { WorkingDay } from '../../shared/attendance/working-day';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { CurrentParty } from '../../shared/party/current-party';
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

/** The imports of the template that both check-in pages share. */
export const checkinParts = [
  ...formParts,
  BottomBarComponent,
  IonButtons,
  IonContent,
  IonHeader,
  IonToolbar,
  LocateButtonComponent,
  PaymentFieldsComponent,
  PhotoFieldComponent,
  VisitFollowupComponent,
];
/** Each check-in page has its own instances of these services. */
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
