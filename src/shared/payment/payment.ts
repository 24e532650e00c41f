import { GentblRow } from '../../session/rows';

/** A user's receipt book. */
export interface ReceiptBook extends GentblRow {
  MAX_RECEIPT_NO?: string;
}

/** What a form holds of a payment. */
export interface Payment {
  rect_type: string;
  rect_no: string;
  paymt: string;
  amt: string;
  remark: string;
}

/** The next receipt of the chosen book. */
export function nextReceipt(books: ReceiptBook[], book: string) {
  const next = books.find(({ PRODCONS }) => PRODCONS === book)?.MAX_RECEIPT_NO ?? '';
  return { rect_type: book, rect_start_no: next, rect_no: next };
}

/** The next receipt in place of one that was refused, since another device had written it. What the user typed stays. */
export function renumbered(payment: Payment & { rect_start_no: string }, books: ReceiptBook[]): Partial<Payment> {
  const next = nextReceipt(books, payment.rect_type);
  if (!next.rect_no || payment.rect_no !== payment.rect_start_no) return {};
  const written = paymentRemark({ ...payment, remark: '' });
  return { ...next, ...(payment.remark === written && { remark: paymentRemark({ ...payment, ...next, remark: '' }) }) };
}

/** A payment speaks for itself where nothing else is remarked. */
export const paymentRemark = ({ remark, paymt, amt, rect_type, rect_no }: Payment): string =>
  !remark && paymt && amt ? `${paymt} (${amt}) ${rect_type} ${rect_no}`.trim() : remark;
