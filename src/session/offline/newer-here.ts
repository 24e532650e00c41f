import { gettmonlyAMPM, readDate, roundBegan } from '../../platform/dates';
import { numeric, sum } from '../../platform/money';
import { changedRows, isOf, rowOfRecord } from '../party-row';
import type { BeatRow, ItemRow, PartyRow } from '../rows';
import type { AttendanceState, OpenVisitList } from '../rows/attendance';
import type { PosSettings } from '../rows/pos';
import type { AppStorage } from '../storage';
import type { CheckOutEntry, PartySaveRequest, PosBill, PosQueueEntry, VisitQueueEntry } from './entries';

/**
 * Where the service's lists meet what waits on the device. Each reads the queue, and hands back what adds it to a list: who
 * downloads one reads before the question, too, since an upload may come between question and answer.
 */
type NewerHere<List> = (storage: AppStorage) => Promise<(list: List) => List>;

const queue = async <Entry>(storage: AppStorage, key: string): Promise<Entry[]> =>
  (await storage.get<Entry[]>(key)) ?? [];

/** Parties as they were changed here. */
export const changedParties: NewerHere<PartyRow[]> = async storage => {
  const made = await queue<PartySaveRequest>(storage, 'partyFormData');
  // Another party may have the name of one that the service doesn't know yet.
  const waiting = (await queue<PartySaveRequest>(storage, 'partyMODData')).filter(
    change => !made.some(isOf(rowOfRecord(change))),
  );
  return rows => {
    const changed = changedRows(rows, waiting);
    return changed.size ? rows.map((row, place) => changed.get(place) ?? row) : rows;
  };
};

/** What a check-out writes into the list of open visits. What the visit itself was about stays. */
const stamp = [
  'CHECKOUTRMK',
  'CHECKOUTLAT',
  'CHECKOUTLONG',
  'COUTDEVDT',
  'diffmtr',
  'meter_out',
  'meter_difference',
] as const satisfies (keyof CheckOutEntry)[];

/** Open visits with the check-outs that were made here. */
export const closedVisits: NewerHere<OpenVisitList> = async storage => {
  const waiting = await queue<CheckOutEntry>(storage, 'CheckOutData');
  const ends = new Map(waiting.flatMap(end => (end.SNO ? [[end.SNO, end]] : [])));
  return list => ({
    ...list,
    VDATA: list.VDATA?.filter(Boolean).map(row => {
      const end = ends.get(row.SNO ?? '');
      return end ? { ...row, ...Object.fromEntries(stamp.flatMap(key => (key in end ? [[key, end[key]]] : []))) } : row;
    }),
  });
};

/** The working day, ended where its end waits here. The service may hold its start though the answer to that was lost. */
export const endedDay: NewerHere<AttendanceState> = async storage => {
  const ends = await queue<CheckOutEntry>(storage, 'CheckOutData');
  return state => {
    const { status, data } = state;
    const isOfDay = ({ SNO, SNO_LOCAL }: CheckOutEntry): boolean =>
      SNO ? SNO === data?.SNO : `${SNO_LOCAL}` === `${data?.SNO_LOCAL}`;
    const end = status === 'Error' && data && ends.find(isOfDay);
    return end ? { ...state, status: 'Success', time: gettmonlyAMPM(readDate(`${end.COUTDEVDT}`)), data: end } : state;
  };
};

/** Beats with the visits and orders that were made here, for as long as the service will count them. */
export const visitedBeats: NewerHere<BeatRow[]> = async storage => {
  const visits = await queue<VisitQueueEntry>(storage, 'formData');
  const orders = (await queue<PosQueueEntry>(storage, 'vts_kotretail')).flatMap(({ data }) => data ?? []);
  return rows => {
    const parties = new Map(rows.map(({ SNO, PARTYNM }) => [SNO, PARTYNM]));
    return rows.map(row => {
      const since = roundBegan(row.VISIT_DAY);
      const isRecent = ({ dttm }: { [key: string]: unknown }): boolean => readDate(String(dttm)).getTime() >= since;
      const visit = visits.findLast(entry => entry['beat_sno'] && entry.PARTY === row.PARTYNM && isRecent(entry));
      // A bill may be in the name of whoever pays: its beat tells where it was made.
      const order = orders.findLast(
        bill => bill.beat_sno && parties.get(bill.beat_sno) === row.PARTYNM && isRecent(bill),
      );
      return {
        ...row,
        ...(visit && { LAST_VISIT_DT: String(visit['dttm']), VISIT_CNT: 1 }),
        ...(order && { LAST_ORDER_DT: order.dttm, PM_CNT: 1 }),
      };
    });
  };
};

/** How much of an item these bills sold. */
export const soldOf = (bills: PosBill[], code?: string | null): number =>
  sum(
    bills.flatMap(({ i_data = [] }) => i_data.filter(({ icode }) => icode === code).map(({ qnty }) => numeric(qnty))),
  );

/** The counter's settings, with the cash cards as these bills left them. */
export function charged(settings: PosSettings, bills: PosBill[]): PosSettings {
  const paid = bills.flatMap(({ b_data }) => b_data ?? []);
  const spent = (code: unknown): number[] =>
    paid.filter(({ cardcode }) => cardcode === code).map(({ cardamt }) => -Math.max(0, numeric(cardamt)));
  const CASHCARD_LIST = settings.CASHCARD_LIST?.map(card => ({
    ...card,
    BAL: sum([numeric(card.BAL), ...spent(card.CODE)]),
  }));
  return { ...settings, CASHCARD_LIST };
}

/** The stored lists know of uploaded bills at once: a download may fail, or come much later. */
export async function bookHere(storage: AppStorage, bills: PosBill[]): Promise<void> {
  const settings = await storage.get<PosSettings>('POSGENTBLLIST');
  if (settings) await storage.set('POSGENTBLLIST', charged(settings, bills));
  const items = await storage.get<ItemRow[]>('PRODUCTLIST');
  const booked = items?.map(item =>
    item.CALSTOCK === 'Y' ? { ...item, CURSL: `${sum([item.CURSL, soldOf(bills, item.CODE)])}` } : item,
  );
  if (booked) await storage.set('PRODUCTLIST', booked);
}
