import { readDate, roundBegan } from '../../src/platform/dates';
import type { BeatPlanRequest } from '../../src/session/offline/entries';
import type { StatusReply } from '../../src/session/rows/common';
import type { BeatRow } from '../../src/session/rows/visits';
import { Call, changes, Scripts, word } from '../call';
import { findParty, presentName } from '../party-table';
import { isCheckIn, isOfDay } from './visit-table';

const trimmed = (value: unknown): string => word(value).trim();

/** Returns why a beat plan can't be saved, or undefined. */
function fault(call: Call, { bname, party, usr, day: weekday }: BeatPlanRequest): string | undefined {
  if (!trimmed(weekday)) return 'Please select Day.';
  if (!trimmed(bname)) return 'Please enter Beat Name.';
  if (!findParty(call, party)) return 'Please select Party.';
  return call.findUser(trimmed(usr)) ? undefined : 'Please select User.';
}

const columns = (call: Call, { bname, party, usr, day, orderby, visitday }: BeatPlanRequest): BeatRow => ({
  BEATNM: trimmed(bname),
  PARTYNM: presentName(call, trimmed(party)),
  USERNM: trimmed(usr),
  ENTDAY: trimmed(day),
  ORDER_BY: trimmed(orderby),
  VISIT_DAY: trimmed(visitday),
});

const key = ({ BEATNM, PARTYNM, USERNM, ENTDAY }: BeatRow): string => [BEATNM, PARTYNM, USERNM, ENTDAY].join('/');

/** Saves a beat plan. If the user's beat already has this party on this day, its row is updated. */
export function saveBeat(call: Call, request: BeatPlanRequest): boolean {
  if (fault(call, request)) return false;
  const plan = columns(call, request);
  const same = call.company.beats.find(row => key(row) === key(plan));
  if (same) Object.assign(same, plan);
  else call.once<BeatRow>(call.company.beats, 'SNO', () => ({ SNO: call.next('BEAT') }), plan);
  return true;
}

function beatPlan(call: Call): StatusReply & { DATA?: BeatRow[] } {
  const { beats } = call.company;
  if (call.text('mode') === 'LIST') return { STATUS: 'success', DATA: beats };
  const request = call.json<BeatPlanRequest | null>('data') ?? {};
  const MESSAGE = fault(call, request);
  if (MESSAGE) return { STATUS: 'error', MESSAGE };
  if (call.text('mode') === 'SAVE') return { STATUS: saveBeat(call, request) ? 'success' : 'error' };
  const row = beats.find(({ SNO }) => SNO === trimmed(request['sno']));
  if (!row) return { STATUS: 'error', MESSAGE: 'This beat plan does not exist any more.' };
  const plan = columns(call, request);
  if (key(plan) !== key(row) && beats.some(other => key(other) === key(plan)))
    return { STATUS: 'error', MESSAGE: 'This party stands in the beat already.' };
  // A new party in this row starts without the orders and visits of the former one.
  const isOther = plan.PARTYNM !== row.PARTYNM;
  Object.assign(row, plan, isOther && { PM_CNT: 0, ORDER_DT: '', LAST_ORDER_DT: '', LAST_VISIT_DT: '' });
  return { STATUS: 'success' };
}

/** The user's beats, with the number of visits to each party in its present round. */
function beatVisits({ company, user }: Call): BeatRow[] {
  return company.beats
    .filter(({ USERNM }) => USERNM === user.USR)
    .map(row => {
      const since = roundBegan(row.VISIT_DAY);
      const visits = company.visits.filter(
        visit =>
          visit.PARTY === row.PARTYNM &&
          visit.USR === user.USR &&
          isCheckIn(visit) &&
          !isOfDay(visit.FOLLOWACTION) &&
          readDate(visit.DTTM ?? '').getTime() >= since,
      );
      // Orders count for the present round only, like visits.
      const PM_CNT = readDate(row.LAST_ORDER_DT ?? '').getTime() >= since ? row.PM_CNT : 0;
      return { ...row, PM_CNT, VISIT_CNT: visits.length, LAST_VISIT_DT: visits.at(-1)?.DTTM ?? row.LAST_VISIT_DT };
    });
}

export const beatScripts: Scripts = {
  'beatPlan.php': changes(beatPlan, ({ text }) => text('mode') !== 'LIST'),
  'beatvisit.php': call => {
    const rows = beatVisits(call);
    if (call.text('type') !== 'BEATLIST') return { STATUS: 'success', DATA: rows };
    return { STATUS: 'success', BEAT: [...new Set(rows.map(({ BEATNM }) => BEATNM))].map(BEATNM => ({ BEATNM })) };
  },
};
