import { getFormatDt, inputDate } from '../../../platform/dates';
import { Refusal } from '../../form/refuse';

/** The first day on which a leave may begin: today, or as many days earlier as the company allows. */
export function earliestLeave(daysBack: string | null | undefined, now = Date.now()): string {
  const day = new Date(now);
  const days = Number(daysBack);
  return inputDate(days > 0 ? day.setDate(day.getDate() - days) : now);
}

/** The reason why a leave can't be marked for these days, if there is one. */
export function leaveFault(from: string, to: string, earliest: string): Refusal | undefined {
  if (!from) return ['from', 'Select From date'];
  if (!to) return ['to', 'Select To date'];
  if (from < earliest) return ['from', `From date can not be before ${getFormatDt(earliest)}`];
  return to < from ? ['to', 'To date can not be before From date'] : undefined;
}

/** The reason why a target can't be moved to this day, or an empty text. */
export function targetFault(target: string, today: string): string {
  if (!target) return 'Select New Target Date';
  return target < today ? 'New Target Date can not be before today' : '';
}
