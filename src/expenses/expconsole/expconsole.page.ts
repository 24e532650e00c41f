import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, OnInit } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonPopover } from '@ionic/angular/ion-popover';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { getFormatDt, monthNames, onlyMonth } from '../../platform/dates';
import { money } from '../../platform/money';
import { onNewDay, today } from '../../platform/today';
import { ExpenseConsoleRow } from '../../session/rows/expenses';
import { UserService } from '../../session/user/user.service';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { LongTextComponent } from '../../shared/table/long-text.component';
import { pagesOf, MoreRowsComponent } from '../../shared/table/more-rows.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../shared/request/newest-request';
import { Overlays } from '../../shared/picker/overlays.service';
import { MonthPart, monthParts, monthPeriod, partPeriod, Period, thisDay } from '../../shared/report/periods';
import { Pickers } from '../../shared/picker/pickers.service';
import type { DateFilterResult } from '../../shared/popover/filters/date-filter.component';
import { SearchFieldComponent } from '../../shared/search-field/search-field.component';
import { hasTableRoom } from '../../shared/table/table-room';
import { printReport, ReportKind, reports } from '../report-rows';
import { ConsoleEntries } from './console-entries';
import { Picture, pictureOf } from './picture-of';

/** Lists the expenses or collections of a period. Administrators see those of all users, the others their own. */
@Component({
  selector: 'app-expconsole',
  templateUrl: './expconsole.page.html',
  styleUrl: './expconsole.page.scss',
  imports: [
    BottomBarComponent,
    IconButtonComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonPopover,
    IonToolbar,
    LongTextComponent,
    MoreRowsComponent,
    NetworkBannerComponent,
    NgTemplateOutlet,
    SearchFieldComponent,
  ],
  providers: [ConsoleEntries, NewestRequest],
})
export class ExpconsolePage implements OnInit {
  protected readonly user = inject(UserService);
  protected readonly entries = inject(ConsoleEntries);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly nav = inject(NavController);

  protected readonly money = money;
  protected readonly hasTableRoom = hasTableRoom;
  protected readonly months = monthNames;
  protected readonly reports = reports;
  protected readonly pages = pagesOf(this.entries.shown, this.entries.shown, 30);
  protected readonly isCollection = this.user.collection_expense === 'COLLECTION';
  protected readonly isAdmin = this.user.agent_dealer === 'ADMIN';
  /** The chosen period in words. */
  protected explbl = '';
  /** The highlighted period button: the one whose choices are open, or "DAY" if the page has opened with today. */
  protected curstatus: '' | 'DAY' | 'MONTH' | 'WEEK' = '';
  /** Whether the period is today, and so moves on with the date. */
  private isToday = false;
  /** The row whose remarks the table shows. */
  protected expanded?: ExpenseConsoleRow;

  constructor() {
    onNewDay(() => this.isToday && this.curday());
  }

  ngOnInit(): void {
    this.refresh();
  }

  protected refresh(): void {
    const { calledfrom, vofdt, votdt, partyusr } = this.user;
    this.isToday = calledfrom !== 'VODASHDET' || !vofdt || !votdt;
    this.explbl = '';
    this.curstatus = this.isToday ? 'DAY' : '';
    if (this.isToday) return this.entries.load(thisDay());
    const analysed = { from: getFormatDt(vofdt), to: getFormatDt(votdt) };
    this.label(analysed);
    this.entries.load(analysed, partyusr);
  }

  // The period

  protected curday(): void {
    this.show(thisDay(), onlyMonth(today()), true);
  }

  protected monthFunc(month: string): void {
    this.show(monthPeriod(month), month);
  }

  /** The month of the shown period, from which the user can choose a part. */
  protected get month(): string {
    return onlyMonth(this.entries.scope.period.from);
  }

  protected get weeks() {
    return monthParts(this.month);
  }

  protected weekFunc(part: MonthPart): void {
    this.show(partPeriod(part, this.month), this.month);
  }

  private show(period: Period, month: string, isToday = false): void {
    this.user.selMonth = month;
    this.curstatus = '';
    this.isToday = isToday;
    this.label(period);
    this.entries.merchantlist1(period);
  }

  private label({ from, to }: Period): void {
    this.explbl = `(From : ${from} , To : ${to} )`;
  }

  protected async presentPopover(event: Event): Promise<void> {
    const { period, usr } = this.entries.scope;
    const { from, to } = period;
    const inputs = { fd_fdt: from, td_tdt: to, fd_user: usr };
    const [filter] = (await this.overlays.panel<DateFilterResult>('EXPCONSOLE DATA FILTER', event, inputs)) ?? [];
    if (filter?.type !== 'EXP FILTER DATE') return;
    const chosen = { from: filter.from ?? from, to: filter.to ?? to };
    this.curstatus = '';
    this.isToday = false;
    this.label(chosen);
    this.entries.load(chosen, filter.user === 'ALL' ? '' : filter.user);
  }

  // Reports and pictures

  protected callFunc(kind: ReportKind): void {
    void printReport(this.user, this.entries.scope, kind);
  }

  protected picture = (row: ExpenseConsoleRow): Picture | undefined => pictureOf(row, this.user);

  protected zoompic(event: Event, { src }: Picture): void {
    event.stopPropagation();
    void this.pickers.picture('EXPIMAGE', src);
  }

  protected expand(row: ExpenseConsoleRow): void {
    this.expanded = this.expanded === row ? undefined : row;
  }

  /** Goes back to the analysis if it opened the console, or else to the expense form, which the console replaced. */
  protected back(): void {
    if (this.user.calledfrom === 'VODASHDET') this.nav.back();
    else void this.nav.navigateRoot('/expenses');
  }
}
