import { numeric } from '../../src/platform/money';
import type { Call } from '../call';

/** The columns with the receipt of a payment. */
interface Receipt {
  RECEIPT_TYPE?: string | null;
  RECEIPT_NO?: string | null;
}

/** The numbers of a receipt book that visits and replies have used, except for the records in `own`. */
function usedNumbers({ company }: Call, book: string, own: (Receipt | undefined)[] = []): string[] {
  const records: Receipt[] = [...company.visits, ...company.entries];
  return records
    .filter(record => record.RECEIPT_TYPE === book && !own.includes(record))
    .map(({ RECEIPT_NO }) => (RECEIPT_NO ?? '').trim())
    .filter(Boolean);
}

/** The next number of a receipt book, after the highest one used. */
export const nextReceipt = (call: Call, book: string): string =>
  String(Math.max(100, ...usedNumbers(call, book).map(numeric)) + 1);

function isTaken(call: Call, { RECEIPT_TYPE, RECEIPT_NO }: Receipt, own?: (Receipt | undefined)[]): boolean {
  const number = (RECEIPT_NO ?? '').trim();
  return !!RECEIPT_TYPE && !!number && usedNumbers(call, RECEIPT_TYPE, own).includes(number);
}

/**
 * Returns a refusal if another record has the receipt's number, as can happen when two devices use the same book. `own`
 * are records that don't count, such as the one that an earlier attempt of the save made.
 */
export const takenReceipt = (call: Call, sent: Receipt, ...own: (Receipt | undefined)[]): string | undefined =>
  isTaken(call, sent, own)
    ? `The number ${sent.RECEIPT_NO?.trim()} is taken. Please save again with the new one.`
    : undefined;

/** Gives a record the next number of its book if its own is taken. Uploads from a queue can't ask the user for one. */
export const freeReceipt = <T extends Receipt>(call: Call, sent: T): T =>
  isTaken(call, sent) ? { ...sent, RECEIPT_NO: nextReceipt(call, sent.RECEIPT_TYPE ?? '') } : sent;
