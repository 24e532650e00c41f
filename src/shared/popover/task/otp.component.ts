import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { keyOutline } from 'ionicons/icons';
import { Panel, PanelInputs } from '../panel';

/** Asks for the code that the customer holds, before a complaint is closed. */
@Component({
  selector: 'app-otp-panel',
  template: `
    <form (ngSubmit)="CheckOTP()">
      <h2>Code of the customer</h2>
      <label class="field">
        <ion-icon name="key-outline" aria-hidden="true" />
        <span>Enter OTP</span>
        <input
          name="otp"
          placeholder="Enter OTP"
          inputmode="numeric"
          maxlength="6"
          autocomplete="one-time-code"
          [(ngModel)]="entry"
        />
      </label>
      @if (mismatch) {
        <p class="notice" role="alert">Invalid OTP.</p>
      }
      <button class="main-action">Submit</button>
    </form>
  `,
  imports: [FormsModule, IonIcon],
})
export class OtpComponent extends Panel<'DONE'> {
  private readonly expected = String(inject(PanelInputs).OTPTOMATCH ?? '');
  protected entry = '';
  protected mismatch = false;

  constructor() {
    super();
    addIcons({ keyOutline });
  }

  /** Codes are texts: one may begin with a zero. */
  protected CheckOTP(): void {
    this.mismatch = !this.entry || this.entry !== this.expected;
    if (!this.mismatch) this.close('DONE');
  }
}
