import { getFormatDt, monthNames, onlyMonth, two } from '../../platform/dates';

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

export const lastDayOf = (month: string, year: number): number =>
  new Date(year, monthNames.indexOf(month) + 1, 0).getDate();

const thisYear = (): number => new Date().getFullYear();
const period = (month: string, year: number, first: number, last: number): Period => ({
  from: `${two(first)}-${month}-${year}`,
  to: `${two(last)}-${month}-${year}`,
});

export const today = (): Period => ({ from: getFormatDt(new Date()), to: getFormatDt(new Date()) });

/** A whole month ("JAN" to "DEC"), by default of the current year. */
export const monthPeriod = (month: string, year = thisYear()): Period => period(month, year, 1, lastDayOf(month, year));

export function partPeriod(part: MonthPart, month: string, year = thisYear()): Period {
  const [first, last = lastDayOf(month, year)] = days[part];
  return period(month, year, first, last);
}

/** The parts to choose from. The caption of the last tells how many days the month leaves it. */
export function monthParts(month = onlyMonth(new Date()), year = thisYear()): { value: MonthPart; label: string }[] {
  const labels: Partial<Record<MonthPart, string>> = {
    F10: 'First 10 Days',
    M10: 'Middle 10 Days',
    L10: `Last ${lastDayOf(month, year) - 20} Days`,
  };
  return (Object.keys(days) as MonthPart[]).map(value => ({ value, label: labels[value] ?? value }));
}
