import { inject, Injectable, signal } from '@angular/core';
import { getFormatDt } from '../platform/dates';
import { filled } from '../platform/form';
import { sum } from '../platform/money';
import { sort_data } from '../platform/rows';
import type { AttendanceDayRow, BaseLocationReply, MapRow } from '../session/rows/analysis';
import type { VisitRow } from '../session/rows/visits';
import { UserService } from '../session/user/user.service';
import { numberOf } from '../shared/party/distance';
import { openMap } from '../shared/report/open-map';

const named = (name?: string | null): string => (name ?? '').trim().toLowerCase();

/** The rows of this user. Compares whole names, so that RAM doesn't get RAMESH's rows. */
export function rowsOf<T extends VisitRow>(rows: readonly T[], usr: string): T[] {
  const wanted = named(usr);
  return rows.filter(row => row && named(row.USR) === wanted);
}

export const isPlaced = ({ LATITUDE, LONGITUDE }: Pick<MapRow, 'LATITUDE' | 'LONGITUDE'>): boolean =>
  numberOf(LATITUDE) !== undefined && numberOf(LONGITUDE) !== undefined;

/**
 * A user's entries of one day that have a position, sorted by time. Leaves don't count, since they can be marked from
 * anywhere. Returns the given rows, not copies.
 */
export function dayVisits<T extends VisitRow>(rows: readonly T[], usr: string, date: string): T[] {
  const day = getFormatDt(date);
  const visits = rowsOf(rows, usr).filter(
    row => row.DT && getFormatDt(row.DT) === day && isPlaced(row) && row.FOLLOWUPACTION !== 'ON LEAVE',
  );
  // The server lists the newest entry first. The numbers give the order of entries within the same minute.
  return sort_data(sort_data(visits, 'SNO', 'number', true), 'DTTM', 'date', true);
}

/** What a user is paid for a kilometre: their own rate, or else the company's. */
export const rateOf = (own: unknown, company: unknown): number =>
  Number(own) > 0 ? Number(own) : Math.max(Number(company) || 0, 0);

const kilometres = (text: string): number => Number(text.replace(/km|m/g, '')) || 0;

/** The total travel allowance, rounded to whole units of money, and the total distance with one decimal. */
export function totalsOf(days: readonly AttendanceDayRow[]): { ta_tot: number; dist_tot: number } {
  const allowance = sum(days.map(({ DISTANCE_AMT }) => DISTANCE_AMT));
  const distance = sum(days.map(({ TOTAL_DISTANCE }) => kilometres(TOTAL_DISTANCE ?? '')));
  return { ta_tot: Math.round(allowance), dist_tot: Math.round(distance * 10 + 1e-6) / 10 };
}

/** The place at which the shown user's working days begin. */
@Injectable()
export class BaseLocation {
  private readonly user = inject(UserService);
  private rows: VisitRow[] = [];
  /** The text that names the place; empty until it is known. */
  readonly label = signal('');

  load(): void {
    const { varUsr: LLUSR, varComp: COMPNM, partyusr } = this.user;
    this.user
      .p_service<BaseLocationReply>('baseLatLong.php', filled({ LLUSR, COMPNM, usr: partyusr || LLUSR }))
      .subscribe({
        next: answer => this.take(answer),
        // The rest of the page works without this place.
        error: () => undefined,
      });
  }

  private take({ STATUS, MESSAGE = '', DATA, LOC }: BaseLocationReply): void {
    if (STATUS !== 'success') return this.user.showtoast(MESSAGE);
    if (!DATA) return;
    if (!LOC) return this.user.showtoast('Base location lat long not defined');
    if (!DATA.length) return;
    this.rows = DATA;
    this.label.set(LOC === 'START OF DAY' ? 'Default Base Location : Start of Day' : `Base Location : ${LOC}`);
  }

  open(): void {
    openMap(this.user, { rows: this.rows, usr: this.user.partyusr, mapCalled: 'VODASHDET' });
  }
}
