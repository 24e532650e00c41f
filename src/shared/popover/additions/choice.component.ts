import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { pairs } from '../../../platform/form';
import { BusyDirective } from '../../controls/busy.directive';
import { FieldComponent } from '../../controls/field.component';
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
      <label appField="Name" icon="pricetag-outline">
        <input name="gen_name" autocapitalize="characters" [(ngModel)]="gen_name" />
      </label>
      @if (numbered && type === 'CURRENT CALL TYPE') {
        <label appField="Short SEQ" icon="key-outline">
          <input name="gen_seq" autocapitalize="characters" [(ngModel)]="gen_seq" />
        </label>
      }
      <button class="main-action" [appBusy]="busy">Save</button>
    </form>
  `,
  imports: [BusyDirective, FieldComponent, FormsModule],
})
export class ChoiceComponent extends Panel<AddedChoice> {
  protected readonly type = this.user.gentbl_type;
  protected readonly heading = headings[this.type];
  /** In these editions, records are numbered with the prefix of their call type. */
  protected readonly numbered = ['COMPLAINT', 'TASK', 'PROJECT'].includes(this.user.app_type);
  protected gen_name = '';
  protected gen_seq = '';

  protected add(): Promise<void> {
    // Phone keyboards add a blank after a suggested word. The server doesn't store it, so the opener's form must not
    // either.
    const name = this.gen_name.trim();
    // In projects, `seq` is the name of the type's milestone. Milestones without a name can't be allocated.
    const isMilestone = this.user.app_type === 'PROJECT' && this.type === 'CURRENT CALL TYPE';
    const seq = this.gen_seq.trim() || (isMilestone ? name : '');
    const choice = { name, type: this.type, mode: this.user.app_type };
    const text = pairs(this.numbered ? { seq, ...choice } : choice);
    const added: AddedChoice = { RESULT: 'SUCCESS', TYPE: this.type, NAME: name, SEQ: seq };
    return this.save(this.user.createopt_gen(text + this.key.pair), added);
  }
}
