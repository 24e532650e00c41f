import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { getFormatDt } from '../../../platform/dates';
import { pairs } from '../../../platform/form';
import { downloadFile } from '../../../platform/windows';
import { AnyRow, StationRow, StatusReply } from '../../../session/rows';
import { BusyDirective } from '../../controls/busy.directive';
import { Overlays } from '../../picker/overlays.service';
import { refuse } from '../../form/refuse';
import { DateFieldComponent } from '../dates/date-field.component';
import { Panel, PanelInputs } from '../panel';
import { PickFieldComponent } from './pick-field.component';
import type { IconName } from '../../controls/icons';

interface Choice {
  label: string;
  icon: IconName;
  column: string;
  list: object[];
  value: string;
}

const choice = (label: string, icon: IconName, column: string, list: object[]): Choice => ({
  label,
  icon,
  column,
  list,
  value: '',
});

const wireDate = (day: string): string => (day ? getFormatDt(day) : '');

/** Downloads the parties of a period, a place or a user as a spreadsheet. */
@Component({
  selector: 'app-party-sheet-panel',
  template: `
    <form (ngSubmit)="download()">
      <h2>Parties as a spreadsheet</h2>
      <app-date-field label="From Date" [(value)]="from" />
      <app-date-field name="to" label="To Date" [(value)]="to" />
      @for (field of [station, state, enteredBy]; track field.column) {
        <app-pick-field [label]="field.label" [icon]="field.icon" [(value)]="field.value" (pick)="pick(field)" />
      }
      <button class="main-action" type="submit" [appBusy]="busy">Download Excel</button>
    </form>
  `,
  imports: [BusyDirective, DateFieldComponent, FormsModule, PickFieldComponent],
})
export class PartySheetComponent extends Panel {
  private readonly overlays = inject(Overlays);
  protected from = '';
  protected to = '';
  protected readonly station = choice('Station', 'location-outline', 'STATION', this.user.stationlist);
  protected readonly state = choice('State', 'map-outline', 'STATE', statesOf(this.user.stationlist));
  protected readonly enteredBy = choice('User', 'person-outline', 'ENTUSR', inject(PanelInputs).user_list ?? []);

  async pick(field: Choice): Promise<void> {
    const { list, label, column } = field;
    const picker = { list, pageLabel: `Select ${label}`, cols: [column], colnm: '', colValue: '', bgrp: '' };
    const picked = await this.overlays.modal<AnyRow[]>('lists', picker);
    if (picked?.[0]) field.value = String(picked[0][column] ?? '');
  }

  async download(): Promise<void> {
    if (this.from && !this.to) return refuse(this.user, ['to', 'Select To date']);
    const chosen = pairs({
      fdt: wireDate(this.from),
      tdt: wireDate(this.to),
      station: this.station.value,
      state: this.state.value,
      entusr: this.enteredBy.value,
    });
    const request = this.user.p_service<StatusReply>('party_excel.php', chosen);
    const failure = 'Something went wrong.Unable to get data.';
    const answer = await this.send(request, failure);
    if (answer === undefined) return;
    if (answer?.STATUS !== 'success') return this.user.showtoast(answer?.MESSAGE ?? failure);
    downloadFile(`${this.user.varUrl}download1.php?file=${encodeURIComponent(answer.MESSAGE ?? '')}`);
    this.close();
  }
}

const statesOf = (stations: StationRow[]): object[] =>
  [...new Set(stations.map(({ STATE }) => STATE))].map(STATE => ({ STATE }));
