import { numeric } from '../platform/money';
import { BillLine, fullAmount, isInclusive } from './bill-line';
import { Amount, discountWithin, exclusive, fixed2, hasPercent, inclusive, percentWithin } from './bill-math';

/** The settings of the bill and the company that affect a line's amounts. */
export interface AmountRules {
  /** The discount percent for all items that allow a discount. */
  tax?: Amount;
  /** "Y" if the cashier may type rates. */
  rate_editable?: string;
}

/** Whether a discount percent for all items applies. An emptied field means none. */
export const forAll = (tax: Amount): boolean => numeric(tax) > 0;

/** Recomputes all amounts of a line from its quantity, rate and discount. */
export function recompute(line: BillLine, { tax, rate_editable }: AmountRules = {}): void {
  if (forAll(tax) && line.WOUTREQ === 'Y') line.DISCOUNT = tax;
  if (!isInclusive(line)) return void Object.assign(line, exclusive(line));
  // The result overwrites `RATE` with the net rate, so the rate including taxes is kept in `org_rate`.
  line.org_rate ??= line.RATE;
  line.DX_RATE ??= line.org_rate;
  if (rate_editable === 'Y') line.org_rate = line.DX_RATE;
  Object.assign(line, inclusive(line));
}

/** Gives a line a discount percent. If the percent is emptied, the discount amount that it produced is removed, too. */
export function discountBy(line: BillLine, typed: Amount, rules?: AmountRules): void {
  const percent = percentWithin(typed, 100);
  if (!hasPercent(percent) && hasPercent(line.DISCOUNT)) line.DISCAMT = 0;
  line.DISCOUNT = percent;
  recompute(line, { ...rules, tax: '' });
}

/** Gives a line a discount amount. If the line's rate includes taxes, an existing percent takes precedence. */
export function discountAmount(line: BillLine, typed: Amount, rules?: AmountRules): void {
  const full = Math.abs(fullAmount(line));
  // Without a quantity or a rate, the line has no amount yet that could limit the discount.
  line.DISCAMT = full ? discountWithin(typed, fixed2(full)) : typed;
  if (isInclusive(line)) recompute(line, rules);
  else Object.assign(line, exclusive(line, true));
}
