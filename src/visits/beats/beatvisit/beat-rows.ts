import { readDate, roundBegan } from '../../../platform/dates';
import { foldText, wantedText } from '../../../platform/rows';
import { BeatRow } from '../../../session/rows/visits';

/** Whether the party had a visit or an order since it was due. */
export const isDone = ({ VISIT_CNT, PM_CNT }: BeatRow): boolean => Number(VISIT_CNT) > 0 || Number(PM_CNT) > 0;

/** A row that the device has held for days: its party may be due again. */
export function asOfNow(row: BeatRow): BeatRow {
  const since = roundBegan(row.VISIT_DAY);
  const isOver = (moment?: string | null): boolean => readDate(moment ?? '').getTime() < since;
  return {
    ...row,
    ...(isOver(row.LAST_VISIT_DT) && { VISIT_CNT: 0 }),
    ...(isOver(row.LAST_ORDER_DT) && { PM_CNT: 0 }),
  };
}

/** One row for each beat, in the order of their first parties. */
export const beatsOf = (rows: BeatRow[]): BeatRow[] =>
  [...new Set(rows.map(({ BEATNM }) => BEATNM))].map(BEATNM => ({ BEATNM }));

/** What the list shows: the chosen beat or all, then what is searched for. Names of beats count letter by letter. */
export function shownRows(rows: BeatRow[], beatnm: string, all: boolean, term: string): BeatRow[] {
  const wanted = wantedText(term);
  return rows.filter(({ BEATNM, PARTYNM }) => (all || BEATNM === beatnm) && foldText(PARTYNM).includes(wanted));
}
