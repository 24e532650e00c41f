import { readDate, roundBegan } from '../../../platform/dates';
import { foldText, wantedText } from '../../../platform/rows';
import { BeatRow } from '../../../session/rows/visits';

/** Whether the party was visited, or has ordered, since it was due. */
export const isDone = ({ VISIT_CNT, PM_CNT }: BeatRow): boolean => Number(VISIT_CNT) > 0 || Number(PM_CNT) > 0;

/** Resets the counts of a stored row if its last visit or order belongs to an earlier round: the party is due again. */
export function asOfNow(row: BeatRow): BeatRow {
  const since = roundBegan(row.VISIT_DAY);
  const isOver = (moment?: string | null): boolean => readDate(moment ?? '').getTime() < since;
  return {
    ...row,
    ...(isOver(row.LAST_VISIT_DT) && { VISIT_CNT: 0 }),
    ...(isOver(row.LAST_ORDER_DT) && { PM_CNT: 0 }),
  };
}

/** One row for each beat, in the order in which the beats first appear. */
export const beatsOf = (rows: BeatRow[]): BeatRow[] =>
  [...new Set(rows.map(({ BEATNM }) => BEATNM))].map(BEATNM => ({ BEATNM }));

/** The rows of the chosen beat, or of all beats, that match the search. The beat's name must match exactly. */
export function shownRows(rows: BeatRow[], beatnm: string, all: boolean, term: string): BeatRow[] {
  const wanted = wantedText(term);
  return rows.filter(({ BEATNM, PARTYNM }) => (all || BEATNM === beatnm) && foldText(PARTYNM).includes(wanted));
}
