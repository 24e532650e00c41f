import { readDate } from '../../src/platform/dates';
import { beeline } from '../../src/platform/map-distance';
import type { MapRow } from '../../src/session/rows/analysis';
import type { StatusReply, VisitRow } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { dayKey, groupBy, inOrder, inPeriod, isLeave, isSeen, madeRows, namesIn } from './analysis-rows';
import { travelled, waysOf } from './analysis-days';
import type { Leg } from '../tables';

const number = (value: unknown): number | undefined => {
  const text = String(value ?? '').trim();
  return text && Number.isFinite(Number(text)) ? Number(text) : undefined;
};
const length = (value: unknown): number | undefined => {
  const found = number(value);
  return found !== undefined && found >= 0 ? found : undefined;
};

/** Finds the stored entry and distance for each posted row. Entries that the caller may not see are skipped. */
function postedLegs(call: Call, key: string): { row: MapRow; held: VisitRow; leg: Leg }[] {
  const rows = new Map(madeRows(call).map(row => [row.SNO, row]));
  const { legs } = call.company;
  return (call.json<MapRow[] | null>(key) ?? []).flatMap(row => {
    const held = row.SNO ? rows.get(row.SNO) : undefined;
    if (!held?.SNO) return [];
    return [{ row, held, leg: (legs[held.SNO] ??= {}) }];
  });
}

/** Stores the distances that the map measured, in metres. The first measurement stays, since users are paid by it. */
function keepMeasured(call: Call): StatusReply {
  for (const { row, leg } of postedLegs(call, 'data'))
    leg.metres ??= length(row.DX_DISTANCEVAL) ?? length(row.DIST_MTR);
  return { STATUS: 'success', MESSAGE: 'Distance updated successfully' };
}

const isEntered = (value: unknown): boolean => !String(value ?? '').trim() || length(value) !== undefined;

/**
 * Stores the kilometres that a manager entered. An emptied field restores the measured distance. Fields that the
 * manager didn't touch aren't sent, so that corrections by colleagues stay.
 */
function keepEntered(call: Call): object {
  const posted = postedLegs(call, 'maparr');
  if (!posted.length) return { status: 'Error', message: 'These visits were not found.' };
  // Users are paid by these kilometres, so only administrators may correct their own.
  const isOwn = posted.some(({ held }) => held.USR === call.user.USR);
  if (isOwn && call.user.agent_dealer !== 'ADMIN') {
    return { status: 'Error', message: 'Only administrators correct their own distances.' };
  }
  const total = call.has('manual_total_distance') ? call.text('manual_total_distance') : undefined;
  if (![total, ...posted.map(({ row }) => row.MANUAL_DISTANCE)].every(isEntered)) {
    return { status: 'Error', message: 'Please enter kilometres, 0 or more.' };
  }
  for (const { row, leg } of posted) {
    if (!('MANUAL_DISTANCE' in row)) continue;
    const manual = length(row.MANUAL_DISTANCE);
    leg.manual = manual === undefined ? undefined : String(manual);
  }
  const { dayDistances } = call.company;
  const day = dayKey(posted[0].held);
  if (total?.trim()) dayDistances[day] = String(length(total));
  else if (total !== undefined) Reflect.deleteProperty(dayDistances, day);
  return { status: 'Success', message: 'Saved Successfully.' };
}

const refuse: StatusReply = { STATUS: 'error', MESSAGE: 'Only an administrator computes distances.' };

const fieldUsers = ({ company }: Call) =>
  company.users.filter(({ ACTIVEYN, agent_dealer }) => ACTIVEYN === 'Y' && agent_dealer === 'AGENT');

const placeOf = ({ CHECKINLAT, CHECKINLONG }: VisitRow) => {
  const [lat, lng] = [number(CHECKINLAT), number(CHECKINLONG)];
  return lat === undefined || lng === undefined ? undefined : { lat, lng };
};

/** Computes the missing distances of the requested users and days, in a straight line from entry to entry. */
function compute(call: Call): StatusReply {
  const { company, text } = call;
  if (!(readDate(text('fdt')) <= readDate(text('tdt')))) {
    return { STATUS: 'error', MESSAGE: 'Please check the dates.' };
  }
  const names = (call.json<{ USR?: string }[] | null>('usr') ?? []).map(({ USR }) => USR);
  const rows = inOrder(inPeriod(call, madeRows(call)).filter(({ USR }) => names.includes(USR ?? '')));
  let measured = 0;
  for (const [, day] of groupBy(
    rows.filter(row => placeOf(row) && !isLeave(row)),
    dayKey,
  )) {
    day.slice(1).forEach((row, before) => {
      const leg = (company.legs[row.SNO ?? ''] ??= {});
      const [from, to] = [placeOf(day[before]), placeOf(row)];
      if (leg.metres !== undefined || !from || !to) return;
      leg.metres = beeline(from, to);
      measured++;
    });
  }
  return { STATUS: 'success', MESSAGE: `Distance calculated for ${measured} visits` };
}

const computes = ({ text }: Call): boolean => text('type') === 'DIRECTION';
const usersOrDistances = changes((call: Call) => {
  if (call.user.agent_dealer !== 'ADMIN') return refuse;
  if (computes(call)) return compute(call);
  return { STATUS: 'success', USERLIST: fieldUsers(call).map(({ USR }) => ({ USR })) };
}, computes);

/** The kilometres of each user's days. */
function byDay(call: Call): object {
  if (call.user.agent_dealer !== 'ADMIN') return refuse;
  const names = namesIn(call.text('usr'));
  const rows = inPeriod(call, madeRows(call)).filter(({ USR }) => names[0] === 'ALL' || names.includes(USR ?? ''));
  const ways = waysOf(call, rows);
  const DATA = groupBy(inOrder(rows), ({ USR }) => USR).map(([USR, own]) => ({
    USR,
    DETAIL: groupBy(own, ({ DT }) => DT).flatMap(([DT, day]) => {
      const way = travelled(ways, day);
      return way ? [{ DT, DIST_MTR: `${way.km} km` }] : [];
    }),
  }));
  return { STATUS: 'success', DATA: DATA.filter(({ DETAIL }) => DETAIL.length) };
}

/** The photos of a day's meter: one from the start and, once the day has ended, one from the end with the readings. */
function meterPictures(call: Call): object {
  const row = call.company.visits.find(({ SNO }) => SNO === call.text('sno'));
  if (!row || !isSeen(call)(row.USR)) return { STATUS: 'error', VISITS: [] };
  const { INITIAL_METER, METER, METER_DIFF, IMG_PATH1, OUT_IMG } = row;
  if (!METER) return { STATUS: 'success', VISITS: [{ IMG: IMG_PATH1 ?? '' }] };
  const noPicture = 'assets/imgs/no-image.png';
  return {
    STATUS: 'success',
    VISITS: [{ IMG: IMG_PATH1 || noPicture }, { IMG: OUT_IMG || noPicture, INITIAL_METER, METER, METER_DIFF }],
  };
}

/** Scripts for the map of a user's day and for distances. */
export const mapScripts: Scripts = {
  'upd_distance.php': changes(keepMeasured),
  'update_distance.php': changes(keepEntered),
  'distance_matrix.php': usersOrDistances,
  'distance_matrix_all.php': usersOrDistances,
  'directions.php': usersOrDistances,
  'datewise_distance.php': byDay,
  'vpfo_image.php': meterPictures,
};
