import { getFormatDt } from '../../platform/dates';
import type { RequisitionItemRow, RequisitionLine } from '../../session/rows/orders';
import type { AnyRow } from '../../session/rows';
import type { Refusal } from '../../shared/form/refuse';
import { bare, numeric, round2, sum } from '../../platform/money';
import { today } from '../../platform/today';

export interface RequisitionHead {
  party: string;
  todt: string;
}
export const emptyHead = (): RequisitionHead => ({ party: '', todt: today() });

/** A line of the form. What is saved of it is a `RequisitionLine`. */
export interface RequisitionEntryLine {
  NAME: string;
  CODE: string;
  ALTCODE: string;
  CTG: string;
  UNIT: string;
  RATE: string | number | null;
  QNTY: string | number | null;
  /** The amount with two decimals. */
  AMT: string;
  regrem: string;
}

/** Sets the amount of the line to rate × quantity. */
export const withAmount = <Line extends Pick<RequisitionEntryLine, 'RATE' | 'QNTY'>>(line: Line) => ({
  ...line,
  AMT: round2(numeric(line.RATE) * numeric(line.QNTY)).toFixed(2),
});

const ofItem = (item: RequisitionItemRow): RequisitionEntryLine => ({
  NAME: item.NAME ?? '',
  CODE: item.ICODE ?? '',
  ALTCODE: item.ALTCODE ?? '',
  CTG: item.REMARK ?? '',
  UNIT: item.UNITS ?? '',
  RATE: bare(item.RATE ?? ''),
  QNTY: 0,
  AMT: '0.00',
  regrem: '',
});

/** Converts a stored line, which has no category. */
const ofSaved = (row: AnyRow): RequisitionEntryLine => {
  const text = (column: string): string => String(row[column] ?? '');
  const names = { NAME: text('INAME'), CODE: text('ICODE'), ALTCODE: '', CTG: '', UNIT: text('UNITS') };
  return {
    ...names,
    RATE: bare(text('RATE')),
    QNTY: bare(text('QNTY')),
    AMT: numeric(row['AMT']).toFixed(2),
    regrem: text('REMARK'),
  };
};

/** Converts a stored requisition, as the server sends it. */
export function calledUp({ REQ_LIST, REQC_LIST }: { REQ_LIST?: AnyRow[]; REQC_LIST?: AnyRow[] }) {
  const head = REQ_LIST?.[0];
  const text = (column: string): string => String(head?.[column] ?? '');
  const lines = (REQC_LIST ?? []).map(ofSaved);
  return { indbl: text('REQBL'), party: text('NAME'), todt: getFormatDt(text('DT')), lines };
}

/** The content of a requisition as text, to compare two versions. The server may write the same number differently. */
export const contentOf = ({ party, todt, lines }: Omit<ReturnType<typeof calledUp>, 'indbl'>): string =>
  JSON.stringify([
    party,
    todt,
    lines.map(({ CODE, NAME, RATE, QNTY, UNIT, regrem }) => [CODE, NAME, numeric(RATE), numeric(QNTY), UNIT, regrem]),
  ]);

/** Adds items. An item that is already there, with the same name and code, gets one more piece. */
export function withItems(lines: RequisitionEntryLine[], items: RequisitionItemRow[]): RequisitionEntryLine[] {
  const added = [...lines];
  // A "#" in a name is ignored. It may be a part of the name, or a mark that was added to it.
  const keyOf = (name: string, code: string): string => `${code}\n${name.replaceAll('#', '')}`;
  // If there are several equal lines, the first one gets the piece.
  const places = new Map<string, number>();
  added.forEach(({ NAME, CODE }, place) => {
    const key = keyOf(NAME, CODE);
    if (!places.has(key)) places.set(key, place);
  });
  for (const item of items) {
    const key = keyOf(item.NAME ?? '', item.ICODE ?? '');
    const place = places.get(key);
    if (place === undefined) {
      places.set(key, added.length);
      added.push(ofItem(item));
    } else added[place] = withAmount({ ...added[place], QNTY: sum([added[place].QNTY, 1]) });
  }
  return added;
}

/** Removes one piece, and with the last piece the whole line. */
export function withLess(lines: RequisitionEntryLine[], place: number): RequisitionEntryLine[] {
  const QNTY = numeric(lines[place].QNTY);
  if (QNTY <= 1) return lines.filter((_, index) => index !== place);
  return lines.map((line, index) => (index === place ? withAmount({ ...line, QNTY: sum([QNTY, -1]) }) : line));
}

export const totals = (lines: RequisitionEntryLine[]): { totqty: number; totamt: number } => ({
  totqty: sum(lines.map(({ QNTY }) => QNTY)),
  totamt: sum(lines.map(({ AMT }) => AMT)),
});

/** The reason why the requisition can't be saved yet, if there is one. Of several wrong lines, it names the last. */
export function refusal(lines: RequisitionEntryLine[], department: string): Refusal | undefined {
  if (!department) return ['department', 'Select Department'];
  if (!lines.length) return ['category', 'Please enter items.'];
  const place = lines.findLastIndex(({ QNTY }) => numeric(QNTY) <= 0);
  return place < 0 ? undefined : [`QNTY${place}`, `Enter Quantity for ${lines[place].NAME}`];
}

export const lineToSave = ({ CODE, NAME, RATE, QNTY, AMT, UNIT, regrem }: RequisitionEntryLine): RequisitionLine => ({
  icode: CODE,
  name: NAME,
  rate: RATE ?? '',
  qnty: QNTY ?? '',
  amt: AMT,
  unit: UNIT,
  remark: regrem,
});
