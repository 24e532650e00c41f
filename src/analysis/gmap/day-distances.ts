import type { RouteLeg } from '../../platform/map';
import type { MapRow } from '../../session/rows/analysis';
import type { Refusal } from '../../shared/form/refuse';

/** A way that is to be measured, from the row before to the row that keeps it. */
export interface Leg {
  from: MapRow;
  to: MapRow;
}

const isEmpty = (value: unknown): boolean => value == null || value === '';
const isStart = ({ PARTY }: MapRow): boolean => (PARTY ?? '').trim().toLowerCase() === 'start of day';
const inOffice = ({ STATION }: MapRow): boolean => STATION === 'OFFICE';

export const oneDecimal = (metres: number): number => Math.round(metres / 100) / 10;
const legText = (metres: number): string => `${oneDecimal(metres).toFixed(1)} km`;
const kilometres = (leg: string): string => leg.replace(' km', '').replace(' m', '');

/** Only these have room for a manager's own figure: there is no way to the start of the day. */
export const isCorrectable = (row: MapRow): boolean => !!row.DX_DISTANCE && !isStart(row);

/** What the map service takes in one request: a start, an end and 25 stops between. */
const mostStops = 27;

/** The rows in runs that one request can hold. Each begins where the last one ended. */
export function routeRuns<T>(rows: T[], most = mostStops): T[][] {
  const runs: T[][] = [];
  for (let first = 0; first < rows.length - 1; first += most - 1) runs.push(rows.slice(first, first + most));
  return runs;
}

/** The ways that nobody has measured, ten rows at a time. The first row of the list has none to it. */
export function missingLegs(rows: MapRow[], size = 10): Leg[][] {
  const missing = rows.flatMap((row, i) => (isEmpty(row.DIST_MTR) ? [i] : []));
  const batches: Leg[][] = [];
  for (let first = 0; first < missing.length; first += size) {
    const places = missing.slice(first, first + size).filter(Boolean);
    if (places.length) batches.push(places.map(i => ({ from: rows[i - 1], to: rows[i] })));
  }
  return batches;
}

/** Writes a measured way into its row. One that couldn't be measured stays open, to be asked again. */
export function keepLeg(row: MapRow, metres: number | undefined): number {
  if (metres === undefined) return 0;
  row.DX_DISTANCEVAL = row.DIST_MTR = metres;
  row.DX_DISTANCE = metres > 0 ? legText(metres) : 0;
  return metres;
}

/** Writes a leg of the driving route into its row. What was measured for it before stays: that is paid. */
export function showLeg(row: MapRow, { distance, duration }: RouteLeg): void {
  const metres = distance?.value ?? 0;
  row.DX_DISTANCE = metres && legText(metres);
  row.DX_DISTANCEVAL = metres;
  row.DX_TIMEVAL = duration?.value ?? 0;
}

/** The metres of all stored ways, each written out in its row. The way to the first one isn't drawn, so it doesn't count. */
export function cal_dist(rows: MapRow[], isPart: boolean): number {
  if (!isPart && rows[0] && isEmpty(rows[0].DIST_MTR)) rows[0].DIST_MTR = 0;
  return rows.reduce((sum, row, i) => {
    const metres = Number(row.DIST_MTR) || 0;
    row.DX_DISTANCE = legText(metres);
    return i ? sum + metres : sum;
  }, 0);
}

/** The day's kilometres where a manager's figure stands for the measured one; nothing without any way. */
export function calulate_distance(rows: MapRow[]): string | undefined {
  const ways = rows.filter(({ DX_DISTANCE }) => DX_DISTANCE);
  if (!ways.length) return undefined;
  return ways
    .filter(row => !isStart(row) && !inOffice(row))
    .reduce((sum, row) => sum + (Number(row.MANUAL_DISTANCE) || Number(kilometres(String(row.DX_DISTANCE)))), 0)
    .toFixed(2);
}

/** Why these figures can't be saved, if they can't. The fields of the ways are named by their row's place. */
export function distanceFault(rows: MapRow[], total: MapRow['MANUAL_TOTAL_KM']): Refusal | undefined {
  const isWrong = (value: unknown): boolean => !isEmpty(value) && !(Number(value) >= 0);
  const place = rows.findIndex(({ MANUAL_DISTANCE }) => isWrong(MANUAL_DISTANCE));
  if (place < 0 && !isWrong(total)) return undefined;
  return [place < 0 ? 'manual_total_km' : `manual${place}`, 'Please enter kilometres, 0 or more.'];
}

/** The rows as a Save sends them: a figure that nobody typed stays out, and so as it is stored. An empty one is taken back. */
export const withTyped = (rows: MapRow[], typed: ReadonlyMap<MapRow, unknown>): MapRow[] =>
  rows.map(row => ({ ...row, MANUAL_DISTANCE: typed.has(row) ? (row.MANUAL_DISTANCE ?? '') : undefined }));

/** How far each manager's figure is from the measured one. */
export function noteDifferences(rows: MapRow[]): void {
  for (const row of rows.slice(1)) {
    if (isEmpty(row.MANUAL_DISTANCE)) row.KM_DIFF = undefined;
    if (isEmpty(row.MANUAL_DISTANCE) || typeof row.DX_DISTANCE !== 'string') continue;
    row.DX_DISTANCE_NUM = kilometres(row.DX_DISTANCE);
    row.KM_DIFF = Math.abs(Number(row.MANUAL_DISTANCE) - Number(row.DX_DISTANCE_NUM)).toFixed(2);
  }
}
