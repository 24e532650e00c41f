import { Component } from '@angular/core';
import { CheckinForm } from './checkin-form';
import { checkinParts, checkinServices } from './checkin-parts';

/** The check-in page for users who work online. */
@Component({
  selector: 'app-checkin',
  templateUrl: './checkin-form.html',
  styleUrl: './checkin-form.scss',
  imports: checkinParts,
  providers: checkinServices,
})
export class CheckinPage extends CheckinForm {
  protected readonly page = 'checkin';
  protected readonly checkout = '/checkout';
}
