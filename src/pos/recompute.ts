import { BillLine, fullAmount, isInclusive } from './bill-line';
import { Amount, discountWithin, exclusive, fixed2, hasPercent, inclusive, num, percentWithin } from './bill-math';

/** What of the bill and the company decides about a line's amount. */
export interface AmountRules {
  /** The percent that all items get that take a discount. */
  tax?: Amount;
  /** "Y": the cashier may type rates. */
  rate_editable?: string;
}

/** Whether a percent for all items is in force. An emptied field stands for none. */
export const forAll = (tax: Amount): boolean => num(tax) > 0;

/** Brings all amounts of a line in line with its quantity, rate and discount. */
export function recompute(line: BillLine, { tax, rate_editable }: AmountRules = {}): void {
  if (forAll(tax) && line.WOUTREQ === 'Y') line.DISCOUNT = tax;
  if (!isInclusive(line)) return void Object.assign(line, exclusive(line));
  // Afterwards `RATE` holds the net rate, so the rate with its taxes is kept aside.
  line.org_rate ??= line.RATE;
  line.DX_RATE ??= line.org_rate;
  if (rate_editable === 'Y') line.org_rate = line.DX_RATE;
  Object.assign(line, inclusive(line));
}

/** Gives a line a discount percent. An emptied one takes the amount with it that it had brought. */
export function discountBy(line: BillLine, typed: Amount, rules?: AmountRules): void {
  const percent = percentWithin(typed, 100);
  if (!hasPercent(percent) && hasPercent(line.DISCOUNT)) line.DISCAMT = 0;
  line.DISCOUNT = percent;
  recompute(line, { ...rules, tax: '' });
}

/** Gives a line a discount amount. With the taxes within, a percent would still decide. */
export function discountAmount(line: BillLine, typed: Amount, rules?: AmountRules): void {
  const full = Math.abs(fullAmount(line));
  // A line without its quantity or rate has no limit yet.
  line.DISCAMT = full ? discountWithin(typed, fixed2(full)) : typed;
  if (isInclusive(line)) recompute(line, rules);
  else Object.assign(line, exclusive(line, true));
}
