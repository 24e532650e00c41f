import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { today } from '../../../platform/today';
import { Pickers } from '../../picker/pickers.service';
import { DateRangeComponent } from '../../report/date-range.component';
import { Panel, PanelInputs } from '../panel';
import { PickFieldComponent } from '../sheet/pick-field.component';

export type DateFilterResult = [{ type: 'EXP FILTER DATE'; user: string; from?: string; to?: string }];

/** The date range of a report. In the expense console, administrators also choose whose entries they see. */
@Component({
  selector: 'app-date-filter-panel',
  template: `
    <form (ngSubmit)="done()">
      <h2>Date range</h2>
      @if (withUser) {
        <app-pick-field label="User" icon="person-outline" [(value)]="expuser" (pick)="pickUser()" />
      }
      <app-date-range [(fdt)]="from" [(tdt)]="to" />
      <button class="main-action" type="submit">Done</button>
    </form>
  `,
  imports: [DateRangeComponent, FormsModule, PickFieldComponent],
})
export class DateFilterComponent extends Panel<DateFilterResult> {
  private readonly pickers = inject(Pickers);
  protected readonly withUser = this.user.calledfor === 'EXPCONSOLE DATA FILTER' && this.user.agent_dealer === 'ADMIN';
  /** The current filter, if the opener passes it. */
  private readonly inputs = inject(PanelInputs);
  protected expuser = this.inputs.fd_user || 'ALL';
  protected from = this.inputs.fd_fdt || today();
  protected to = this.inputs.td_tdt || today();

  async pickUser(): Promise<void> {
    const picked = await this.pickers.expenseUser();
    if (picked) this.expuser = picked === 'ALL' ? picked : (picked.USR ?? '');
  }

  done(): void {
    this.close([{ type: 'EXP FILTER DATE', user: this.expuser, from: this.from, to: this.to }]);
  }
}
