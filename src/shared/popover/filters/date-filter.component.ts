import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { getFormatDt, inputDate } from '../../../platform/dates';
import { Pickers } from '../../picker/pickers.service';
import { DateFieldComponent } from '../dates/date-field.component';
import { Panel, PanelInputs } from '../panel';
import { PickFieldComponent } from '../sheet/pick-field.component';

export type DateFilterResult = [{ type: 'EXP FILTER DATE'; user: string; from?: string; to?: string }];

/** The date range of a report. Administrators choose in the expense console whose entries they see. */
@Component({
  selector: 'app-date-filter-panel',
  template: `
    <form (ngSubmit)="done()">
      <h2>Date range</h2>
      @if (withUser) {
        <app-pick-field label="User" icon="person-outline" [(value)]="expuser" (pick)="pickUser()" />
      }
      <app-date-field label="From Date" [(value)]="from" />
      <app-date-field label="To Date" [(value)]="to" />
      <button class="main-action" type="submit">Done</button>
    </form>
  `,
  imports: [FormsModule, DateFieldComponent, PickFieldComponent],
})
export class DateFilterComponent extends Panel<DateFilterResult> {
  private readonly pickers = inject(Pickers);
  protected readonly withUser = this.user.calledfor === 'EXPCONSOLE DATA FILTER' && this.user.agent_dealer === 'ADMIN';
  /** What is in force, where the opener says it. */
  private readonly inputs = inject(PanelInputs);
  protected expuser = this.inputs.fd_user || 'ALL';
  protected from = inputDate(this.inputs.fd_fdt || Date.now());
  protected to = inputDate(this.inputs.td_tdt || Date.now());

  async pickUser(): Promise<void> {
    const picked = await this.pickers.expenseUser();
    if (picked) this.expuser = picked === 'ALL' ? picked : (picked.USR ?? '');
  }

  done(): void {
    const shown = (day: string): string | undefined => (day ? getFormatDt(day) : undefined);
    this.close([{ type: 'EXP FILTER DATE', user: this.expuser, from: shown(this.from), to: shown(this.to) }]);
  }
}
