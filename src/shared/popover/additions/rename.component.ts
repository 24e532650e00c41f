import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { pairs } from '../../../platform/form';
import { BusyDirective } from '../../controls/busy.directive';
import { FieldComponent } from '../../controls/field.component';
import { Panel } from '../panel';

/** Renames a party, in every record that contains its name. */
@Component({
  selector: 'app-rename-panel',
  template: `
    <form (ngSubmit)="rename()">
      <h2>Change Party Name</h2>
      <div appField="Old Party Name" icon="business-outline">
        <output>{{ old_partynm }}</output>
      </div>
      <label appField="New Party Name" icon="business-outline">
        <input name="new" autocapitalize="characters" [(ngModel)]="new_partynm" />
      </label>
      <button class="main-action" [appBusy]="busy">Save</button>
    </form>
  `,
  imports: [BusyDirective, FieldComponent, FormsModule],
})
export class RenameComponent extends Panel<{ status: 'success'; party: string }> {
  protected readonly old_partynm = this.user.old_party;
  private readonly party_code = this.user.r_party_code;
  protected new_partynm = '';

  protected rename(): Promise<void> {
    const names = { code: this.party_code, old_party: this.old_partynm, new_party: this.new_partynm };
    return this.save(this.user.renameparty(pairs(names)), { status: 'success', party: this.new_partynm });
  }
}
