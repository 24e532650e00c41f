import { FormsModule } from '@angular/forms';
import { IonButtons, IonContent, IonFooter, IonHeader, IonIcon, IonToolbar } from '@ionic/angular';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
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
  IonIcon,
  IonToolbar,
  NetworkBannerComponent,
];
/** What each of them has to itself. */
export const checkoutServices = [CheckoutSaving, OpenList, PartyPosition];
