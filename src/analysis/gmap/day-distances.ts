import type { RouteLeg } from '../../platform/map-types';
import type { MapRow } from '../../session/rows/analysis';
import type { Refusal } from '../../shared/form/refuse';

/** A distance to measure between two successive places. It is stored in the row `to`. */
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

/** Whether a manager can correct the distance to this row. There is none to the start of the day. */
export const isCorrectable = (row: MapRow): boolean => !!row.DX_DISTANCE && !isStart(row);

/** The most places that the map service accepts in one request: a start, an end, and 25 stops between them. */
const mostStops = 27;

/** Splits the rows into parts for one request each. Each part begins with the last row of the one before. */
export function routeRuns<T>(rows: T[], most = mostStops): T[][] {
  const runs: T[][] = [];
  for (let first = 0; first < rows.length - 1; first += most - 1) runs.push(rows.slice(first, first + most));
  return runs;
}

/** The distances that were never measured, in batches of ten rows. There is none to the first row of the list. */
export function missingLegs(rows: MapRow[], size = 10): Leg[][] {
  const missing = rows.flatMap((row, i) => (isEmpty(row.DIST_MTR) ? [i] : []));
  const batches: Leg[][] = [];
  for (let first = 0; first < missing.length; first += size) {
    const places = missing.slice(first, first + size).filter(Boolean);
    if (places.length) batches.push(places.map(i => ({ from: rows[i - 1], to: rows[i] })));
  }
  return batches;
}

/** Stores a measured distance in its row. If the map service found none, the row stays empty, to be measured later. */
export function keepLeg(row: MapRow, metres: number | undefined): number {
  if (metres === undefined) return 0;
  row.DX_DISTANCEVAL = row.DIST_MTR = metres;
  row.DX_DISTANCE = metres > 0 ? legText(metres) : 0;
  return metres;
}

/** Shows a leg of the driving route in its row. `DIST_MTR` stays as it was measured, since travel is paid by it. */
export function showLeg(row: MapRow, { distance, duration }: RouteLeg): void {
  const metres = distance?.value ?? 0;
  row.DX_DISTANCE = metres && legText(metres);
  row.DX_DISTANCEVAL = metres;
  row.DX_TIMEVAL = duration?.value ?? 0;
}

/**
 * Adds up the stored distances in metres, and writes each into its row as text. The first row doesn't count, since the
 * way to it isn't on the map.
 */
export function cal_dist(rows: MapRow[], isPart: boolean): number {
  if (!isPart && rows[0] && isEmpty(rows[0].DIST_MTR)) rows[0].DIST_MTR = 0;
  return rows.reduce((sum, row, i) => {
    const metres = Number(row.DIST_MTR) || 0;
    row.DX_DISTANCE = legText(metres);
    return i ? sum + metres : sum;
  }, 0);
}

/** The day's kilometres, with a manager's figures in place of the measured ones. Undefined if no distance is known. */
export function calulate_distance(rows: MapRow[]): string | undefined {
  const ways = rows.filter(({ DX_DISTANCE }) => DX_DISTANCE);
  if (!ways.length) return undefined;
  return ways
    .filter(row => !isStart(row) && !inOffice(row))
    .reduce((sum, row) => sum + (Number(row.MANUAL_DISTANCE) || Number(kilometres(String(row.DX_DISTANCE)))), 0)
    .toFixed(2);
}

/** The reason why the entered distances can't be saved, if there is one. Their fields are named by the row's index. */
export function distanceFault(rows: MapRow[], total: MapRow['MANUAL_TOTAL_KM']): Refusal | undefined {
  const isWrong = (value: unknown): boolean => !isEmpty(value) && !(Number(value) >= 0);
  const place = rows.findIndex(({ MANUAL_DISTANCE }) => isWrong(MANUAL_DISTANCE));
  if (place < 0 && !isWrong(total)) return undefined;
  return [place < 0 ? 'manual_total_km' : `manual${place}`, 'Please enter kilometres, 0 or more.'];
}

/**
 * The rows as a save sends them. Figures that weren't typed are left out, so the server keeps the stored ones. An
 * emptied field deletes its figure.
 */
export const withTyped = (rows: MapRow[], typed: ReadonlyMap<MapRow, unknown>): MapRow[] =>
  rows.map(row => ({ ...row, MANUAL_DISTANCE: typed.has(row) ? (row.MANUAL_DISTANCE ?? '') : undefined }));

/** Writes into each row how far the manager's figure is from the measured distance. */
export function noteDifferences(rows: MapRow[]): void {
  for (const row of rows.slice(1)) {
    if (isEmpty(row.MANUAL_DISTANCE)) row.KM_DIFF = undefined;
    if (isEmpty(row.MANUAL_DISTANCE) || typeof row.DX_DISTANCE !== 'string') continue;
    row.DX_DISTANCE_NUM = kilometres(row.DX_DISTANCE);
    row.KM_DIFF = Math.abs(Number(row.MANUAL_DISTANCE) - Number(row.DX_DISTANCE_NUM)).toFixed(2);
  }
}
