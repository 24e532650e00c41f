import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, OnInit } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { getFormatDt } from '../../platform/dates';
import { grouped, money } from '../../platform/money';
import type { AttendanceDayRow } from '../../session/rows/analysis';
import type { VisitRow } from '../../session/rows/visits';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { openMap } from '../../shared/report/open-map';
import { thisMonth } from '../../shared/report/open-analysis';
import { hasTableRoom } from '../../shared/table/table-room';
import { GivenDays } from '../../shared/attendance/working-days';
import { BaseLocation, dayVisits, isPlaced, rateOf, totalsOf } from '../user-day';
import { entered } from './map-password';

interface DayEnd {
  name: 'In' | 'Out';
  kind: 'map1' | 'map3';
  text?: string;
  state?: 'known' | 'lost';
}

/** Shows one user's working days: when and where each began and ended, its distance and the travel allowance. */
@Component({
  selector: 'app-attendance',
  templateUrl: './attendance.page.html',
  styleUrl: './attendance.page.scss',
  imports: [BarComponent, IconButtonComponent, IconComponent, IonContent, NgTemplateOutlet],
  providers: [BaseLocation, GivenDays],
})
export class AttendancePage implements OnInit, ViewWillEnter {
  protected readonly user = inject(UserService);
  protected readonly base = inject(BaseLocation);
  protected readonly hasTableRoom = hasTableRoom;
  protected readonly money = money;
  protected readonly grouped = grouped;
  private readonly given = inject(GivenDays);
  protected readonly attendance = this.given.days;
  protected readonly totals = computed(() => totalsOf(this.attendance()));
  /** The rows of the month view, not copies: the map writes distances into them. */
  private readonly dx_partylist = (this.given.areGiven && this.user.vstGrid) || [];
  protected readonly ta_val = rateOf(this.user.user_tr, this.user.comp_travel_rate_km);

  ngOnInit(): void {
    this.base.load();
  }

  ionViewWillEnter(): void {
    this.given.renew();
  }

  protected get heading(): string {
    const { attendance_calledby, partyusr, varUsr } = this.user;
    const title = attendance_calledby === 'EXPDASH' ? 'Travel Distance Details' : 'Attendance';
    return `${title} : ${partyusr || varUsr}`;
  }
  protected get period(): string {
    const from = getFormatDt(this.user.vofdt || thisMonth().from);
    return `from ${from} to ${getFormatDt(this.user.votdt || thisMonth().to)}`;
  }

  /** The start and the end of a day, each with its time and whether its position is known. */
  protected endsOf = (day: AttendanceDayRow): DayEnd[] => [
    { name: 'In', kind: 'map1', text: day.SHWIN, state: this.pointState(day.INTIME, day.LONGITUDE) },
    { name: 'Out', kind: 'map3', text: day.SHWOUT, state: this.pointState(day.OUTTIME, day.CHECKOUTLONG) },
  ];

  /** "lost" if a position was needed but not found, which the page shows in red; undefined if none was needed. */
  private pointState(time?: string | null, longitude?: string | null): DayEnd['state'] {
    if (this.user.allowed_withoutgps !== 'N' || !time || longitude === '') return undefined;
    return longitude == null || longitude === 'undefined' ? 'lost' : 'known';
  }

  protected async openRoute(day: AttendanceDayRow): Promise<void> {
    if (await entered(this.user)) this.openDay(day);
  }

  protected openDistances(day: AttendanceDayRow): void {
    this.openDay(day, true);
  }

  private openDay(day: AttendanceDayRow, byDistance = false): void {
    const visits = dayVisits(this.dx_partylist, this.user.partyusr, day.DATE);
    if (visits.length) this.openMap(visits, day, byDistance);
    else this.user.showtoast('No data found.');
  }

  private openMap(rows: VisitRow[], { DT1: day }: AttendanceDayRow, byDistance = false): void {
    openMap(this.user, { rows, usr: this.user.partyusr, day, mapCalled: 'ATTENDANCE', byDistance });
  }

  /** Shows where the day began or ended. If the end has no position of its own, shows where the day began. */
  protected async openPoint(day: AttendanceDayRow, kind: DayEnd['kind']): Promise<void> {
    if (!(await entered(this.user))) return;
    const out = kind === 'map3' && day.CHECKOUTLAT;
    const point = out ? { ...day, LATITUDE: day.CHECKOUTLAT, LONGITUDE: day.CHECKOUTLONG } : day;
    if (isPlaced(point)) this.openMap([point], day);
  }
}
