import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { FieldComponent } from '../../controls/field.component';
import { Panel, PanelInputs } from '../panel';

/** Asks for the code that the customer has received, before a complaint is closed. */
@Component({
  selector: 'app-otp-panel',
  template: `
    <form (ngSubmit)="CheckOTP()">
      <h2>Code of the customer</h2>
      <label appField="Enter OTP" icon="key-outline">
        <input name="otp" inputmode="numeric" maxlength="6" autocomplete="one-time-code" [(ngModel)]="entry" />
      </label>
      @if (mismatch) {
        <p class="notice" role="alert">Invalid OTP.</p>
      }
      <button class="main-action">Submit</button>
    </form>
  `,
  imports: [FieldComponent, FormsModule],
})
export class OtpComponent extends Panel<'DONE'> {
  private readonly expected = String(inject(PanelInputs).OTPTOMATCH ?? '');
  protected entry = '';
  protected mismatch = false;

  /** Compares the codes as texts, since they may begin with a zero. */
  protected CheckOTP(): void {
    this.mismatch = !this.entry || this.entry !== this.expected;
    if (!this.mismatch) this.close('DONE');
  }
}
