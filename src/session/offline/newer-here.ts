import { gettmonlyAMPM, readDate, roundBegan } from '../../platform/dates';
import { numeric, sum } from '../../platform/money';
import { changedRows, isOf, rowOfRecord } from '../party-row';
import type { BeatRow, ItemRow, PartyRow } from '../rows';
import type { AttendanceState, OpenVisitList } from '../rows/attendance';
import type { PosSettings } from '../rows/pos';
import type { AppStorage } from '../storage';
import type { CheckOutEntry, PartySaveRequest, PosBill, PosQueueEntry, VisitQueueEntry } from './entries';

/**
 * Reads a queue and returns a function that adds its entries to a downloaded list. A download also reads the queue
 * before its request: an entry that is uploaded meanwhile may be missing both in the queue and in the response.
 */
type NewerHere<List> = (storage: AppStorage) => Promise<(list: List) => List>;

const queue = async <Entry>(storage: AppStorage, key: string): Promise<Entry[]> =>
  (await storage.get<Entry[]>(key)) ?? [];

/** Applies the queued changes of parties to the party list. */
export const changedParties: NewerHere<PartyRow[]> = async storage => {
  const made = await queue<PartySaveRequest>(storage, 'partyFormData');
  // Changes of new parties are left out, because a listed party may have the same name.
  const waiting = (await queue<PartySaveRequest>(storage, 'partyMODData')).filter(
    change => !made.some(isOf(rowOfRecord(change))),
  );
  return rows => {
    const changed = changedRows(rows, waiting);
    return changed.size ? rows.map((row, place) => changed.get(place) ?? row) : rows;
  };
};

/** The columns that a check-out adds to the list of open visits. The visit's own columns stay as they are. */
const stamp = [
  'CHECKOUTRMK',
  'CHECKOUTLAT',
  'CHECKOUTLONG',
  'COUTDEVDT',
  'diffmtr',
  'meter_out',
  'meter_difference',
] as const satisfies (keyof CheckOutEntry)[];

/** Adds the queued check-outs to the open visits. */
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

/**
 * Marks the working day as ended if its end is queued. The end of a queued day has only the day's `SNO_LOCAL`, but the
 * server may have the day already, if the response to its upload was lost.
 */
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

/** Adds queued visits and orders to the beats, if they are recent enough to count for the current round. */
export const visitedBeats: NewerHere<BeatRow[]> = async storage => {
  const visits = await queue<VisitQueueEntry>(storage, 'formData');
  const orders = (await queue<PosQueueEntry>(storage, 'vts_kotretail')).flatMap(({ data }) => data ?? []);
  return rows => {
    const parties = new Map(rows.map(({ SNO, PARTYNM }) => [SNO, PARTYNM]));
    return rows.map(row => {
      const since = roundBegan(row.VISIT_DAY);
      const isRecent = ({ dttm }: { [key: string]: unknown }): boolean => readDate(String(dttm)).getTime() >= since;
      const visit = visits.findLast(entry => entry['beat_sno'] && entry.PARTY === row.PARTYNM && isRecent(entry));
      // A bill's party may be whoever pays for the visited one, so the visited party is found by the beat.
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

/** The quantity of one item in these bills. */
export const soldOf = (bills: PosBill[], code?: string | null): number =>
  sum(
    bills.flatMap(({ i_data = [] }) => i_data.filter(({ icode }) => icode === code).map(({ qnty }) => numeric(qnty))),
  );

/** Deducts the card payments of these bills from the balances of the cash cards in the counter's settings. */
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

/** Updates the stored balances and stock when bills were uploaded: the next download may fail, or come much later. */
export async function bookHere(storage: AppStorage, bills: PosBill[]): Promise<void> {
  const settings = await storage.get<PosSettings>('POSGENTBLLIST');
  if (settings) await storage.set('POSGENTBLLIST', charged(settings, bills));
  const items = await storage.get<ItemRow[]>('PRODUCTLIST');
  const booked = items?.map(item =>
    item.CALSTOCK === 'Y' ? { ...item, CURSL: `${sum([item.CURSL, soldOf(bills, item.CODE)])}` } : item,
  );
  if (booked) await storage.set('PRODUCTLIST', booked);
}
