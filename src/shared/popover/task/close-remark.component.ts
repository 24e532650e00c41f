import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { cubeOutline, documentTextOutline } from 'ionicons/icons';
import { Panel } from '../panel';

/** Asks what was done before a row is closed. */
@Component({
  selector: 'app-close-remark-panel',
  template: `
    <form (ngSubmit)="closeremark()">
      <h2>Close</h2>
      <label class="field">
        <ion-icon name="cube-outline" aria-hidden="true" />
        <span>Enter Product Code/Name</span>
        <input name="product" placeholder="Enter Product Code/Name" [(ngModel)]="product" />
      </label>
      <label class="field">
        <ion-icon name="document-text-outline" aria-hidden="true" />
        <span>Enter {{ user.close_remark_label }}</span>
        <input name="remark" [placeholder]="'Enter ' + user.close_remark_label" [(ngModel)]="remark" />
      </label>
      <button class="main-action">Submit</button>
    </form>
  `,
  imports: [FormsModule, IonIcon],
})
export class CloseRemarkComponent extends Panel<{ CLOSE_REMARK: string; CLOSE_PRODUCT: string }> {
  protected product = '';
  protected remark = '';

  constructor() {
    super();
    addIcons({ cubeOutline, documentTextOutline });
  }

  protected closeremark(): void {
    this.close({ CLOSE_REMARK: this.remark, CLOSE_PRODUCT: this.product });
  }
}
