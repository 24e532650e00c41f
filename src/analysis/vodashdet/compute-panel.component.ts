import { Component, inject, OnInit, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { firstValueFrom } from 'rxjs';
import { getFormatDt, onlyMonth, onlyYear } from '../../platform/dates';
import { Fields, filled } from '../../platform/form';
import type { StatusReply } from '../../session/rows/common';
import type { UserListRow } from '../../session/rows/login';
import { UserService } from '../../session/user/user.service';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { Overlays } from '../../shared/overlays.service';
import { monthPeriod } from '../../shared/periods';
import { Pickers } from '../../shared/pickers.service';

interface UserDistances {
  USR: string;
  DETAIL: { DT: string; DIST_MTR: string | number }[];
}

/** Has the service compute the distances of users and days, and shows what it keeps of them. */
@Component({
  selector: 'app-compute-panel',
  templateUrl: './compute-panel.component.html',
  styleUrl: './compute-panel.component.scss',
  imports: [FieldComponent, FormsModule, IconButtonComponent],
})
export class ComputePanelComponent implements OnInit {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  /** Whether distances were computed. */
  readonly closed = output<boolean>();

  protected readonly byMatrix = this.user.distance_api === 'Y';
  protected comp_fdt = getFormatDt(new Date());
  protected comp_tdt = this.comp_fdt;
  protected comp_userlist: UserListRow[] = [];
  protected comp_user = '';
  protected all_user = false;
  protected disabled_comp = false;
  protected dist_griddata?: UserDistances[];

  async ngOnInit(): Promise<void> {
    const asked = { type: 'USERLIST', compnm: this.user.varCompany };
    const script = this.byMatrix ? 'distance_matrix.php' : 'directions.php';
    const answer = await this.ask<{ USERLIST?: UserListRow[] }>('Fetching UserList', script, asked);
    if (answer?.STATUS === 'success') this.comp_userlist = answer.USERLIST ?? [];
    else if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? '');
  }

  protected get selected_users(): string {
    return this.all_user ? this.comp_userlist.map(({ USR }) => USR).join(',') : '';
  }

  protected async openCalendar(end: 'FDT' | 'TDT'): Promise<void> {
    const { startdate, enddate } = this.user;
    const month = monthPeriod(onlyMonth(this.comp_fdt), onlyYear(this.comp_fdt));
    const first = end === 'FDT';
    const option = first ? { from: startdate, to: enddate } : { from: this.comp_fdt, to: month.to };
    const day = await this.overlays.modal<string>('calendar', { option });
    if (!day) return;
    this.comp_tdt = day;
    if (first) this.comp_fdt = day;
  }

  protected async opn_users(): Promise<void> {
    const picked = await this.pickers.oneUser(this.comp_userlist);
    if (picked) this.comp_user = picked.USR ?? '';
  }

  protected get_allusr(): void {
    this.comp_user = '';
  }

  protected async compute_dist(): Promise<void> {
    if (this.lacksUser()) return;
    const usr = JSON.stringify(this.all_user ? this.comp_userlist : [{ USR: this.comp_user }]);
    const script = this.byMatrix ? 'distance_matrix_all.php' : 'directions.php';
    this.disabled_comp = true;
    const period = { fdt: this.comp_fdt, tdt: this.comp_tdt };
    const answer = await this.ask('Please wait', script, { type: 'DIRECTION', ...period, usr });
    this.disabled_comp = false;
    if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? '');
    if (answer?.STATUS === 'success') this.closed.emit(true);
  }

  protected async show_distance(): Promise<void> {
    if (this.lacksUser()) return;
    const usr = this.all_user ? 'ALL' : this.comp_user;
    const asked = { fdt: this.comp_fdt, tdt: this.comp_tdt, usr };
    const answer = await this.ask<{ DATA?: UserDistances[] }>('Please wait', 'datewise_distance.php', asked);
    if (answer?.STATUS === 'success') this.dist_griddata = answer.DATA ?? [];
  }

  private lacksUser(): boolean {
    const lacks = !this.all_user && !this.comp_user;
    if (lacks) this.user.showtoast('Select User');
    return lacks;
  }

  /** The answer, with an overlay until it comes; nothing after a failure, which the user hears of. */
  private async ask<T>(message: string, script: string, fields: Fields): Promise<(StatusReply & T) | undefined> {
    await this.user.showLoading_msg(message);
    const overlay = this.user._loading;
    try {
      return await firstValueFrom(this.user.p_service<StatusReply & T>(script, filled(fields)));
    } catch {
      this.user.showtoast('Something went wrong.Unable to get Users List');
      return undefined;
    } finally {
      this.user.isLoading = false;
      await overlay?.dismiss();
    }
  }
}
