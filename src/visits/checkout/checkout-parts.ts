import { FormsModule } from '@angular/forms';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { PartyPosition } from '../../shared/party-position';
import { CheckoutSaving } from './checkout-saving';
import { OpenList } from './open-list';

/** What the template of both check-out pages uses. */
export const checkoutParts = [
  BottomBarComponent,
  FormsModule,
  IonButtons,
  IonContent,
  IonFooter,
  IonHeader,
  FieldComponent,
  IconComponent,
  IconButtonComponent,
  IonToolbar,
  NetworkBannerComponent,
];
/** What each of them has to itself. */
export const checkoutServices = [CheckoutSaving, OpenList, PartyPosition];
