import { monthNames, onlyMonth, onlyYear, readDate, two } from '../../platform/dates';
import { today } from '../../platform/today';

/** The first and last day in the server's format, 01-JAN-2026. */
export interface Period {
  from: string;
  to: string;
}

/** A part of a month. No week contains the days after the 28th. */
export type MonthPart = 'WEEK1' | 'WEEK2' | 'WEEK3' | 'WEEK4' | 'F10' | 'M10' | 'L10';

const days: Record<MonthPart, [first: number, last?: number]> = {
  WEEK1: [1, 7],
  WEEK2: [8, 14],
  WEEK3: [15, 21],
  WEEK4: [22, 28],
  F10: [1, 10],
  M10: [11, 20],
  L10: [21],
};

const lastDayOf = (month: string, year: number): number => new Date(year, monthNames.indexOf(month) + 1, 0).getDate();

/** The latest year in which the month has begun: for a month that is still to come, last year. */
const yearOf = (month: string): number =>
  onlyYear(today()) - (monthNames.indexOf(month) > monthNames.indexOf(onlyMonth(today())) ? 1 : 0);
const period = (month: string, year: number, first: number, last: number): Period => ({
  from: `${two(first)}-${month}-${year}`,
  to: `${two(last)}-${month}-${year}`,
});

/**
 * The end of a period that covers all tasks: the last day with one, but at least today, as tasks may still be added.
 */
export const lastDay = (known?: string): string => (known && readDate(known) > readDate(today()) ? known : today());

export const thisDay = (): Period => ({ from: today(), to: today() });

/** A whole month ("JAN" to "DEC"), by default the latest one of this name that has begun. */
export const monthPeriod = (month: string, year = yearOf(month)): Period =>
  period(month, year, 1, lastDayOf(month, year));

export function partPeriod(part: MonthPart, month: string, year = yearOf(month)): Period {
  const [first, last = lastDayOf(month, year)] = days[part];
  return period(month, year, first, last);
}

/**
 * The parts from which the user chooses. The last ten days may be eight to eleven, so their label has the real number.
 */
export function monthParts(month = onlyMonth(today()), year = yearOf(month)): { value: MonthPart; label: string }[] {
  const labels: Partial<Record<MonthPart, string>> = {
    F10: 'First 10 Days',
    M10: 'Middle 10 Days',
    L10: `Last ${lastDayOf(month, year) - 20} Days`,
  };
  return (Object.keys(days) as MonthPart[]).map(value => ({ value, label: labels[value] ?? value }));
}
