import { monthNames, onlyMonth, onlyYear, readDate, two } from '../../platform/dates';
import { today } from '../../platform/today';

/** Two days as the service writes them, 01-JAN-2026. */
export interface Period {
  from: string;
  to: string;
}

/** A part of a month. The days after the 28th belong to no week. */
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

/** The year in which a month was last: one that hasn't begun means last year's. */
const yearOf = (month: string): number =>
  onlyYear(today()) - (monthNames.indexOf(month) > monthNames.indexOf(onlyMonth(today())) ? 1 : 0);
const period = (month: string, year: number, first: number, last: number): Period => ({
  from: `${two(first)}-${month}-${year}`,
  to: `${two(last)}-${month}-${year}`,
});

/** The last day of somebody's tasks, today at the earliest: the day's first one may still come. */
export const lastDay = (known?: string): string => (known && readDate(known) > readDate(today()) ? known : today());

export const thisDay = (): Period => ({ from: today(), to: today() });

/** A whole month ("JAN" to "DEC"), by default the last one of that name. */
export const monthPeriod = (month: string, year = yearOf(month)): Period =>
  period(month, year, 1, lastDayOf(month, year));

export function partPeriod(part: MonthPart, month: string, year = yearOf(month)): Period {
  const [first, last = lastDayOf(month, year)] = days[part];
  return period(month, year, first, last);
}

/** The parts to choose from. The caption of the last tells how many days the month leaves it. */
export function monthParts(month = onlyMonth(today()), year = yearOf(month)): { value: MonthPart; label: string }[] {
  const labels: Partial<Record<MonthPart, string>> = {
    F10: 'First 10 Days',
    M10: 'Middle 10 Days',
    L10: `Last ${lastDayOf(month, year) - 20} Days`,
  };
  return (Object.keys(days) as MonthPart[]).map(value => ({ value, label: labels[value] ?? value }));
}
