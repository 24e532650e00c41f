import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { FieldComponent } from '../../controls/field.component';
import { Panel } from '../panel';

/** Asks for a product and a remark before a row is closed. */
@Component({
  selector: 'app-close-remark-panel',
  template: `
    <form (ngSubmit)="closeremark()">
      <h2>Close</h2>
      <label appField="Enter Product Code/Name" icon="cube-outline">
        <input name="product" [(ngModel)]="product" />
      </label>
      <label appField="Enter {{ user.close_remark_label }}" icon="document-text-outline">
        <input name="remark" [placeholder]="'Enter ' + user.close_remark_label" [(ngModel)]="remark" />
      </label>
      <button class="main-action">Submit</button>
    </form>
  `,
  imports: [FieldComponent, FormsModule],
})
export class CloseRemarkComponent extends Panel<{ CLOSE_REMARK: string; CLOSE_PRODUCT: string }> {
  protected product = '';
  protected remark = '';

  protected closeremark(): void {
    this.close({ CLOSE_REMARK: this.remark, CLOSE_PRODUCT: this.product });
  }
}
