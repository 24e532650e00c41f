import { Component } from '@angular/core';
import { CheckinForm } from '../checkin/checkin-form';
import { checkinParts, checkinServices } from '../checkin/checkin-parts';

/** The check-in page for offline users. It also rings for new calls, but has no button to open the call log. */
@Component({
  selector: 'app-checkin-offline',
  templateUrl: '../checkin/checkin-form.html',
  styleUrl: '../checkin/checkin-form.scss',
  imports: checkinParts,
  providers: checkinServices,
})
export class CheckinOfflinePage extends CheckinForm {
  protected readonly page = 'checkin-offline';
  protected readonly checkout = '/checkout-offline';
  protected override readonly mandatory = false;
  protected override readonly showsCalls = false;
}
