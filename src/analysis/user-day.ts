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

/** The rows of exactly this user: RAM must not get RAMESH's. */
export function rowsOf<T extends VisitRow>(rows: readonly T[], usr: string): T[] {
  const wanted = named(usr);
  return rows.filter(row => row && named(row.USR) === wanted);
}

export const isPlaced = ({ LATITUDE, LONGITUDE }: Pick<MapRow, 'LATITUDE' | 'LONGITUDE'>): boolean =>
  numberOf(LATITUDE) !== undefined && numberOf(LONGITUDE) !== undefined;

/**
 * Where a user was on a day, as far as it is known, from the first place to the last. A leave is marked from anywhere, and
 * is no stop on the way. The rows are the given ones.
 */
export function dayVisits<T extends VisitRow>(rows: readonly T[], usr: string, date: string): T[] {
  const day = getFormatDt(date);
  const visits = rowsOf(rows, usr).filter(
    row => row.DT && getFormatDt(row.DT) === day && isPlaced(row) && row.FOLLOWUPACTION !== 'ON LEAVE',
  );
  // The service lists the newest first, also of one minute.
  return sort_data(sort_data(visits, 'SNO', 'number', true), 'DTTM', 'date', true);
}

/** What a user gets for a kilometre: the own rate before the company's. */
export const rateOf = (own: unknown, company: unknown): number =>
  Number(own) > 0 ? Number(own) : Math.max(Number(company) || 0, 0);

const kilometres = (text: string): number => Number(text.replace(/km|m/g, '')) || 0;

/** The travel allowance in whole units of money, and the distance to one decimal. */
export function totalsOf(days: readonly AttendanceDayRow[]): { ta_tot: number; dist_tot: number } {
  const allowance = sum(days.map(({ DISTANCE_AMT }) => DISTANCE_AMT));
  const distance = sum(days.map(({ TOTAL_DISTANCE }) => kilometres(TOTAL_DISTANCE ?? '')));
  return { ta_tot: Math.round(allowance), dist_tot: Math.round(distance * 10 + 1e-6) / 10 };
}

/** Where the shown user's days begin. */
@Injectable()
export class BaseLocation {
  private readonly user = inject(UserService);
  private rows: VisitRow[] = [];
  /** Empty until a place is known. */
  readonly label = signal('');

  load(): void {
    const { varUsr: LLUSR, varComp: COMPNM, partyusr } = this.user;
    this.user
      .p_service<BaseLocationReply>('baseLatLong.php', filled({ LLUSR, COMPNM, usr: partyusr || LLUSR }))
      .subscribe({
        next: answer => this.take(answer),
        // Nothing else on the page needs it.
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
