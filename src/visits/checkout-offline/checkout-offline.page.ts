import { Component } from '@angular/core';
import { CheckoutForm } from '../checkout/checkout-form';
import { checkoutParts, checkoutServices } from '../checkout/checkout-parts';

/** The check-out without a network: nobody asks for the day's orders there. */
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
