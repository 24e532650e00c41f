import { getFormatDt } from '../../platform/dates';
import type { VisitRow } from '../../session/rows';
import type { DaysFilterResult } from '../../shared/popover/filters/days-filter.component';

export type Preset = 'PRV' | 'CURR' | 'NXTWEEK' | 'TODAY';

export const presets: [value: Preset, label: string][] = [
  ['PRV', 'Previous Month'],
  ['CURR', 'Current Month'],
  ['NXTWEEK', 'Next Week'],
  ['TODAY', 'Today'],
];

/** The first and the last day of a preset range. Both are included, so the next week has eight days. */
export function rangeOf(preset: Preset, now = new Date()): { fdt: string; tdt: string } {
  const [year, month, day] = [now.getFullYear(), now.getMonth(), now.getDate()];
  const ends: Record<Preset, [Date, Date]> = {
    PRV: [new Date(year, month - 1, 1), new Date(year, month, 0)],
    CURR: [new Date(year, month, 1), new Date(year, month + 1, 0)],
    NXTWEEK: [now, new Date(year, month, day + 7)],
    TODAY: [now, now],
  };
  const [fdt, tdt] = ends[preset].map(getFormatDt);
  return { fdt, tdt };
}

/** The rows that have waited more than `startno` and fewer than `endno` days. A missing limit excludes no rows. */
export const waitedBetween = (
  rows: VisitRow[],
  { startno = -Infinity, endno = Infinity }: DaysFilterResult,
): VisitRow[] => rows.filter(({ CDAYS }) => CDAYS && Number(CDAYS) > startno && Number(CDAYS) < endno);
