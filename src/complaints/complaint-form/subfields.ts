import { getFormatDt } from '../../platform/dates';
import { ComplaintSubfieldRow, ComplaintSubfieldValue } from '../../session/rows/complaints';

/** The complaint for which the form is opened. */
export interface SubfieldsOf {
  /** The main type of the complaint. */
  product_typ: string;
  compno: string;
  usr: string;
}

/** A question, with the value of its input. */
export type AskedSubfield = ComplaintSubfieldRow & { value?: string | number | null };

const isAnswered = ({ value }: AskedSubfield): boolean => !!String(value ?? '').trim();

/** The mandatory questions that aren't answered. Blanks are no answer. */
export const missing = (rows: AskedSubfield[]): AskedSubfield[] =>
  rows.filter(row => row.CHK === 'Y' && !isAnswered(row));

/**
 * The answers as they are sent, with dates in the server's format. The form always opens empty, so a question that the
 * user skips may have a stored answer: it isn't sent, and the stored answer stays.
 */
export const subfieldValues = (rows: AskedSubfield[], { product_typ, compno }: SubfieldsOf): ComplaintSubfieldValue[] =>
  rows.filter(isAnswered).map(({ SUBFLDNM, DATA1, value }) => ({
    field: product_typ,
    subfieldname: SUBFLDNM,
    fieldval: DATA1 === 'D' ? getFormatDt(value ?? '') : String(value),
    INTSNO: compno,
  }));
