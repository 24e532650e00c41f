import { Component, inject, OnInit, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { firstValueFrom } from 'rxjs';
import { getFormatDt, inputDate, onlyMonth, onlyYear } from '../../platform/dates';
import { Fields, filled } from '../../platform/form';
import { onNewDay, today } from '../../platform/today';
import type { StatusReply } from '../../session/rows/common';
import type { UserListRow } from '../../session/rows/login';
import { UserService } from '../../session/user/user.service';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { monthPeriod } from '../../shared/report/periods';
import { Pickers } from '../../shared/picker/pickers.service';
import { DateFieldComponent } from '../../shared/popover/dates/date-field.component';
import { forgive, Refusal, refuse } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';

interface UserDistances {
  USR: string;
  DETAIL: { DT: string; DIST_MTR: string | number }[];
}

/** Lets the server compute the distances of users for a range of days, and shows those that it has stored. */
@Component({
  selector: 'app-compute-panel',
  templateUrl: './compute-panel.component.html',
  styleUrl: './compute-panel.component.scss',
  imports: [DateFieldComponent, FieldComponent, FormsModule, IconButtonComponent],
  providers: [UnsavedForm],
})
export class ComputePanelComponent implements OnInit {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  /** Emits whether distances may have been computed. True after a failure, too: perhaps only the response was lost. */
  readonly closed = output<boolean>();
  protected computed = false;

  protected readonly byMatrix = this.user.distance_api === 'Y';
  // The days that can be picked, in the format of date inputs
  protected readonly first = inputDate(this.user.startdate);
  protected readonly last = inputDate(this.user.enddate);
  protected readonly days = { comp_fdt: inputDate(today()), comp_tdt: inputDate(today()) };
  protected comp_userlist: UserListRow[] = [];
  protected comp_user = '';
  protected all_user = false;
  /** True while a request is running. Its message covers the buttons too late to catch a double tap. */
  protected disabled_comp = false;
  protected dist_griddata?: UserDistances[];

  constructor() {
    const unsaved = inject(UnsavedForm);
    unsaved.begin(this.days);
    onNewDay(() => unsaved.renew(this.days, { comp_fdt: inputDate(today()), comp_tdt: inputDate(today()) }));
  }

  async ngOnInit(): Promise<void> {
    const asked = { type: 'USERLIST', compnm: this.user.varCompany };
    const script = this.byMatrix ? 'distance_matrix.php' : 'directions.php';
    const answer = await this.ask<{ USERLIST?: UserListRow[] }>('Fetching UserList', script, asked);
    if (answer?.STATUS === 'success') this.comp_userlist = answer.USERLIST ?? [];
    else if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? '');
  }

  /** The names with invisible spaces between them, at which lines can break. A name itself isn't broken. */
  protected get selected_users(): string {
    return this.all_user ? this.comp_userlist.map(({ USR }) => USR).join(',\u200b') : '';
  }

  /** The calendar offers days up to the end of the month. Later days can be typed. */
  protected get monthEnd(): string {
    const from = this.days.comp_fdt;
    return from && inputDate(monthPeriod(onlyMonth(from), onlyYear(from)).to);
  }

  protected async opn_users(): Promise<void> {
    const picked = await this.pickers.oneUser(this.comp_userlist);
    if (!picked) return;
    this.comp_user = picked.USR ?? '';
    forgive();
  }

  protected get_allusr(): void {
    this.comp_user = '';
    forgive();
  }

  protected async compute_dist(): Promise<void> {
    if (this.disabled_comp || this.isIncomplete()) return;
    const usr = JSON.stringify(this.all_user ? this.comp_userlist : [{ USR: this.namedUser }]);
    const script = this.byMatrix ? 'distance_matrix_all.php' : 'directions.php';
    this.computed = true;
    const answer = await this.ask('Please wait', script, { type: 'DIRECTION', ...this.period, usr });
    if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? '');
    if (answer?.STATUS === 'success') this.closed.emit(true);
  }

  protected async show_distance(): Promise<void> {
    if (this.disabled_comp || this.isIncomplete()) return;
    const asked = { ...this.period, usr: this.all_user ? 'ALL' : this.namedUser };
    const answer = await this.ask<{ DATA?: UserDistances[] }>('Please wait', 'datewise_distance.php', asked);
    if (answer?.STATUS === 'success') this.dist_griddata = answer.DATA ?? [];
  }

  private get period(): { fdt: string; tdt: string } {
    return { fdt: getFormatDt(this.days.comp_fdt), tdt: getFormatDt(this.days.comp_tdt) };
  }

  /** The name of the chosen user. A typed name is found in upper or lower case. */
  private get namedUser(): string {
    const typed = this.comp_user.trim();
    return this.comp_userlist.find(({ USR }) => USR?.toLowerCase() === typed.toLowerCase())?.USR ?? typed;
  }

  private isIncomplete(): boolean {
    const date = (['comp_fdt', 'comp_tdt'] as const).find(name => !this.days[name]);
    const fault: Refusal | false =
      (!!date && [date, 'Please select both dates.']) ||
      (!this.all_user && !this.comp_user.trim() && ['comp_user', 'Select User']);
    if (fault) refuse(this.user, fault);
    return !!fault;
  }

  /** Returns the response, and shows a message until it arrives. Tells the user if it fails, and returns nothing. */
  private async ask<T>(message: string, script: string, fields: Fields): Promise<(StatusReply & T) | undefined> {
    this.disabled_comp = true;
    const overlay = await this.user.showLoading_msg(message);
    try {
      return await firstValueFrom(this.user.p_service<StatusReply & T>(script, filled(fields)));
    } catch {
      this.user.showtoast('Something went wrong.Unable to get Users List');
      return undefined;
    } finally {
      this.disabled_comp = false;
      await this.user.dismiss(overlay);
    }
  }
}
