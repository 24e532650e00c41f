import { GentblRow } from '../../session/rows';

/** One of the user's receipt books. `PRODCONS` is its code. */
export interface ReceiptBook extends GentblRow {
  MAX_RECEIPT_NO?: string;
}

/** The payment in a form's entry. */
export interface Payment {
  rect_type: string;
  rect_no: string;
  paymt: string;
  amt: string;
  remark: string;
}

export function nextReceipt(books: ReceiptBook[], book: string) {
  const next = books.find(({ PRODCONS }) => PRODCONS === book)?.MAX_RECEIPT_NO ?? '';
  return { rect_type: book, rect_start_no: next, rect_no: next };
}

/**
 * Proposes the next receipt number after the server has refused one that another device had used. A number that the
 * user typed stays.
 */
export function renumbered(payment: Payment & { rect_start_no: string }, books: ReceiptBook[]): Partial<Payment> {
  const next = nextReceipt(books, payment.rect_type);
  if (!next.rect_no || payment.rect_no !== payment.rect_start_no) return {};
  const written = paymentRemark({ ...payment, remark: '' });
  return { ...next, ...(payment.remark === written && { remark: paymentRemark({ ...payment, ...next, remark: '' }) }) };
}

/** The entry's remark, or one generated from the payment if it has none. */
export const paymentRemark = ({ remark, paymt, amt, rect_type, rect_no }: Payment): string =>
  !remark && paymt && amt ? `${paymt} (${amt}) ${rect_type} ${rect_no}`.trim() : remark;
