import { Component } from '@angular/core';
import { CheckoutForm } from '../checkout/checkout-form';
import { checkoutParts, checkoutServices } from '../checkout/checkout-parts';

/** The check-out page for offline users, which doesn't ask for the day's order figures. */
@Component({
  selector: 'app-checkout-offline',
  templateUrl: '../checkout/checkout-form.html',
  styleUrl: '../checkout/checkout-form.scss',
  imports: checkoutParts,
  providers: checkoutServices,
})
export class CheckoutOfflinePage extends CheckoutForm {
  protected readonly page = 'checkout-offline';
  protected override readonly hasFigures = false;
}
