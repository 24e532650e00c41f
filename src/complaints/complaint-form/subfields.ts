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

/** Whoever must answer a question has to say more than blanks. */
export const missing = (rows: AskedSubfield[]): AskedSubfield[] =>
  rows.filter(({ CHK, value }) => CHK === 'Y' && !String(value ?? '').trim());

/** The answers as they are saved: as typed, a date in the service's form, and none for an untouched input. */
export const subfieldValues = (rows: AskedSubfield[], { product_typ, compno }: SubfieldsOf): ComplaintSubfieldValue[] =>
  rows.map(({ SUBFLDNM, DATA1, value }) => ({
    field: product_typ,
    subfieldname: SUBFLDNM,
    fieldval: value === undefined ? undefined : DATA1 === 'D' && value ? getFormatDt(value) : String(value ?? ''),
    INTSNO: compno,
  }));
