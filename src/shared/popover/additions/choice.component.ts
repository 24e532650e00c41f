import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { keyOutline, pricetagOutline } from 'ionicons/icons';
import { pairs } from '../../../platform/form';
import { Panel } from '../panel';

const headings: Record<string, string> = {
  'FOLLOWUP ACTION': 'Add Followup Action',
  'CURRENT CALL TYPE': 'Add Current Call Type',
  'PRODUCT LIST': 'Add Product Type',
  PRODUCT: 'Add Product Type',
};

export interface AddedChoice {
  RESULT: 'SUCCESS';
  TYPE: string;
  NAME: string;
  SEQ: string;
}

/** Adds a choice to one list of the company's settings table. */
@Component({
  selector: 'app-choice-panel',
  template: `
    <form (ngSubmit)="add()">
      <h2>{{ heading }}</h2>
      <label class="field">
        <ion-icon name="pricetag-outline" aria-hidden="true" />
        <span>Name</span>
        <input name="gen_name" placeholder="Name" autocapitalize="characters" [(ngModel)]="gen_name" />
      </label>
      @if (numbered && type === 'CURRENT CALL TYPE') {
        <label class="field">
          <ion-icon name="key-outline" aria-hidden="true" />
          <span>Short SEQ</span>
          <input name="gen_seq" placeholder="Short SEQ" autocapitalize="characters" [(ngModel)]="gen_seq" />
        </label>
      }
      <button class="main-action" [disabled]="busy">Save</button>
    </form>
  `,
  imports: [FormsModule, IonIcon],
})
export class ChoiceComponent extends Panel<AddedChoice> {
  protected readonly type = this.user.gentbl_type;
  protected readonly heading = headings[this.type];
  /** Editions whose records are numbered by the prefix of their call type. */
  protected readonly numbered = ['COMPLAINT', 'TASK', 'PROJECT'].includes(this.user.app_type);
  protected gen_name = '';
  protected gen_seq = '';

  constructor() {
    super();
    addIcons({ keyOutline, pricetagOutline });
  }

  protected add(): Promise<void> {
    const choice = { name: this.gen_name, type: this.type, mode: this.user.app_type };
    const text = pairs(this.numbered ? { seq: this.gen_seq, ...choice } : choice);
    const added: AddedChoice = { RESULT: 'SUCCESS', TYPE: this.type, NAME: this.gen_name, SEQ: this.gen_seq };
    return this.save(this.user.createopt_gen(text + this.key.pair), added);
  }
}
