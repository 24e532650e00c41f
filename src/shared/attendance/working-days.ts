import { inject, Injectable, signal } from '@angular/core';
import { map, Observable } from 'rxjs';
import { getFormatDt } from '../../platform/dates';
import { Fields, filled, stamp } from '../../platform/form';
import type { AttendanceDayRow, ReportReply } from '../../session/rows/analysis';
import { UserService } from '../../session/user/user.service';
import type { Period } from '../report/periods';

/** The time of a check-in or check-out, with the distance to the party in metres. */
const withDistance = (time?: string | null, metres?: string | number | null): string =>
  time ? `${time} (${metres ?? ''})` : '';

/** The request body that all scripts for a user's month have in common, followed by `rest`. */
export function monthBody(user: UserService, visituser: string, { from, to }: Period, rest: Fields): string {
  const { varUsr: LLUSR, varComp: COMPNM } = user;
  const period = { fdt: getFormatDt(from), tdt: getFormatDt(to) };
  return filled({ LLUSR, COMPNM, visituser, ...period }) + stamp() + filled(rest);
}

/** A user's working days in the period of the analysis, and the user's own rate per kilometre. */
export function workingDays(user: UserService, usr: string): Observable<{ days: AttendanceDayRow[]; rate: number }> {
  const { ana_fdt: from, ana_tdt: to, comp_travel_rate_km, distance_yn, shwmeter: ALLOW_METER } = user;
  const filters = { singleparty: 'N', calltypefltr: '', followupfltr: '', type: '' };
  const body = monthBody(user, usr, { from, to }, { ...filters, comp_travel_rate_km, distance_yn, ALLOW_METER });
  type Days = { USER: string; USER_TR: number; USERDET: AttendanceDayRow[] };
  return user.p_service<ReportReply<Days>>('userAttendReport.php', body).pipe(
    map(answer => {
      const own = answer?.DATA?.find(({ USER }) => USER === usr);
      const days = (own?.USERDET ?? []).map(day => ({
        ...day,
        SHWIN: withDistance(day.INTIME, day.LATLONG_DIFFMTR),
        SHWOUT: withDistance(day.OUTTIME, day.CHECKOUT_DIFFMTR),
      }));
      return { days, rate: Number(own?.USER_TR) || 0 };
    }),
  );
}

/** The route state with which one page passes its days on to the next. */
export interface HandedDays {
  calledfrom: 'VODASHDET';
  attend: AttendanceDayRow[];
  /** The value of `user.distance_saves` when these days were loaded. */
  distance_saves: number;
}

/** The working days that the month view handed to a page. */
@Injectable()
export class GivenDays {
  private readonly user = inject(UserService);
  /** Empty after a reload of the page: the history still has the days, but `partyusr` doesn't say whose they are. */
  private readonly given = ((this.user.partyusr && history.state) || {}) as Partial<HandedDays>;
  readonly areGiven = !!this.given.calledfrom;
  readonly days = signal((this.areGiven && this.given.attend) || []);
  private distance_saves = this.given.distance_saves ?? this.user.distance_saves;

  get handOver(): HandedDays {
    return { calledfrom: 'VODASHDET', attend: this.days(), distance_saves: this.distance_saves };
  }

  /**
   * Loads the days again when the user comes back from a map on which a distance was measured or corrected. Keeps the
   * current days until the response arrives.
   */
  renew(): void {
    const { user } = this;
    const { distance_saves } = user;
    if (!this.areGiven || this.distance_saves === distance_saves) return;
    workingDays(user, user.partyusr).subscribe({
      next: ({ days }) => {
        this.distance_saves = distance_saves;
        this.days.set(days);
      },
      error: () => undefined,
    });
  }
}
