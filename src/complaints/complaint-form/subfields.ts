import { getFormatDt } from '../../platform/dates';
import { ComplaintSubfieldRow, ComplaintSubfieldValue } from '../../session/rows/complaints';

/** What the form is opened for. */
export interface SubfieldsOf {
  /** The main type of the complaint. */
  product_typ: string;
  compno: string;
  usr: string;
}

/** A question with the value that stands in its input. */
export type AskedSubfield = ComplaintSubfieldRow & { value?: string | number | null };

const isAnswered = ({ value }: AskedSubfield): boolean => !!String(value ?? '').trim();

/** Whoever must answer a question has to say more than blanks. */
export const missing = (rows: AskedSubfield[]): AskedSubfield[] =>
  rows.filter(row => row.CHK === 'Y' && !isAnswered(row));

/**
 * The answers as they are saved: as typed, a date in the service's form. The form always opens empty, so a question
 * without an answer may have one already, which stays.
 */
export const subfieldValues = (rows: AskedSubfield[], { product_typ, compno }: SubfieldsOf): ComplaintSubfieldValue[] =>
  rows.filter(isAnswered).map(({ SUBFLDNM, DATA1, value }) => ({
    field: product_typ,
    subfieldname: SUBFLDNM,
    fieldval: DATA1 === 'D' ? getFormatDt(value ?? '') : String(value),
    INTSNO: compno,
  }));
