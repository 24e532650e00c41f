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

/** A payment speaks for itself where nothing else is remarked. */
export const paymentRemark = ({ remark, paymt, amt, rect_type, rect_no }: Payment): string =>
  !remark && paymt && amt ? `${paymt} (${amt}) ${rect_type} ${rect_no}`.trim() : remark;
