import { numeric } from '../../src/platform/money';
import type { Call } from '../call';

/** What a record says of the receipt of its payment. */
interface Receipt {
  RECEIPT_TYPE?: string | null;
  RECEIPT_NO?: string | null;
}

/** The numbers that visits and replies have used of a book; without the caller's own records. */
function usedNumbers({ company }: Call, book: string, own: (Receipt | undefined)[] = []): string[] {
  const records: Receipt[] = [...company.visits, ...company.entries];
  return records
    .filter(record => record.RECEIPT_TYPE === book && !own.includes(record))
    .map(({ RECEIPT_NO }) => (RECEIPT_NO ?? '').trim())
    .filter(Boolean);
}

/** The number that follows the highest one used of a book. */
export const nextReceipt = (call: Call, book: string): string =>
  String(Math.max(100, ...usedNumbers(call, book).map(numeric)) + 1);

function isTaken(call: Call, { RECEIPT_TYPE, RECEIPT_NO }: Receipt, own?: (Receipt | undefined)[]): boolean {
  const number = (RECEIPT_NO ?? '').trim();
  return !!RECEIPT_TYPE && !!number && usedNumbers(call, RECEIPT_TYPE, own).includes(number);
}

/**
 * Why a record can't have its receipt's number: another one has it, where a book was chosen on two devices. `own` is what
 * the same save made before, if it comes again.
 */
export const takenReceipt = (call: Call, sent: Receipt, ...own: (Receipt | undefined)[]): string | undefined =>
  isTaken(call, sent, own)
    ? `The number ${sent.RECEIPT_NO?.trim()} is taken. Please save again with the new one.`
    : undefined;

/** Nobody can answer for what comes from a queue, so it gets the next number of its book. */
export const freeReceipt = <T extends Receipt>(call: Call, sent: T): T =>
  isTaken(call, sent) ? { ...sent, RECEIPT_NO: nextReceipt(call, sent.RECEIPT_TYPE ?? '') } : sent;
