import { Component } from '@angular/core';
import { CheckoutForm } from './checkout-form';
import { checkoutParts, checkoutServices } from './checkout-parts';

/** The check-out page for users who work online. */
@Component({
  selector: 'app-checkout',
  templateUrl: './checkout-form.html',
  styleUrl: './checkout-form.scss',
  imports: checkoutParts,
  providers: checkoutServices,
})
export class CheckoutPage extends CheckoutForm {
  protected readonly page = 'checkout';
}
