import { numeric } from '../platform/money';

/**
 * An amount of a bill, typed or computed. Most computed ones are texts with two decimals. It matters where this file
 * rounds them: other places would change totals by a paisa.
 */
export type Amount = string | number | null | undefined;

export function fixed2(value: number): string {
  const text = value.toFixed(2);
  return text === '-0.00' ? '0.00' : text;
}

const rounded = (value: number): number => Number(fixed2(value));
const share = (amount: number, percent: Amount): string => fixed2((amount * numeric(percent)) / 100);
const sum = (...amounts: Amount[]): number => amounts.reduce<number>((total, amount) => total + numeric(amount), 0);

/** The fields that the price of a line depends on. */
export interface Priced {
  QNTY?: Amount;
  RATE?: Amount;
  /** The price of one unit including taxes. Only lines whose rate includes taxes have it. */
  org_rate?: Amount;
  DISCOUNT?: Amount;
  DISCAMT?: Amount;
  VATPERCENT?: Amount;
  CESS?: Amount;
  SGST?: Amount;
  CGST?: Amount;
}

/** Whether a percent was given, even if it is "0". The number 0 means that none was given. */
export const hasPercent = (percent: Amount): boolean => percent != null && percent !== '' && percent !== 0;

/** The taxes on a net amount: either VAT with a cess on the VAT, or the two halves of GST. */
function taxes(net: Amount, line: Priced) {
  const none = { c_vat: 0, c_cess: 0, c_sgst: 0, c_cgst: 0, c_igst: 0 };
  if (numeric(line.VATPERCENT)) {
    const c_vat = share(numeric(net), line.VATPERCENT);
    return { ...none, c_vat, c_cess: share(numeric(c_vat), line.CESS) };
  }
  return { ...none, c_sgst: share(numeric(net), line.SGST), c_cgst: share(numeric(net), line.CGST) };
}

/** The rate of one unit with its taxes, in whole units of money. Lines without a quantity or with VAT have none. */
function unitPrice(line: Priced, rate: Amount, { c_cgst, c_sgst }: ReturnType<typeof taxes>) {
  if (!numeric(line.QNTY) || numeric(line.VATPERCENT)) return {};
  return { ratewithtaxes: Math.round(numeric(rate) + sum(c_cgst, c_sgst) / numeric(line.QNTY)) };
}

/** Gives a typed discount the sign of the amount: on a return, whose amounts are negative, it reduces the refund. */
const typedOn = (amount: number, typed: Amount): Amount => (numeric(typed) * amount < 0 ? -numeric(typed) : typed);

/**
 * Computes a line whose rate excludes taxes. The discount follows from the percent, unless `typedDiscount` is set: then
 * the typed amount counts. It is lost as soon as the line is computed again without `typedDiscount`.
 */
export function exclusive(line: Priced, typedDiscount = false) {
  const AMT = numeric(line.RATE) * numeric(line.QNTY);
  const ofPercent = line.DISCOUNT == null || line.DISCOUNT === 0 ? 0 : share(AMT, line.DISCOUNT);
  const DISCAMT = typedDiscount ? typedOn(AMT, line.DISCAMT) : ofPercent;
  const AMTAD = fixed2(AMT - numeric(DISCAMT));
  const tax = taxes(AMTAD, line);
  const amttax = fixed2(sum(AMTAD, tax.c_sgst, tax.c_cgst, tax.c_igst, tax.c_vat, tax.c_cess));
  return { AMT, DISCAMT, AMTAD, ...tax, amttax, ...unitPrice(line, line.RATE, tax) };
}

/**
 * Computes a line whose rate includes taxes. The customer's price is fixed, and the net amount is derived from it. The
 * net amount absorbs rounding differences, so that net amount and taxes always add up to the price.
 */
export function inclusive(line: Priced) {
  const orgamt = numeric(line.org_rate) * numeric(line.QNTY);
  const gross = numeric(fixed2(orgamt));
  const DISCAMT = hasPercent(line.DISCOUNT) ? share(gross, line.DISCOUNT) : typedOn(gross, line.DISCAMT ?? 0);
  const paid = rounded(gross - numeric(DISCAMT));
  const net = fixed2((100 * paid) / (100 + sum(line.SGST, line.CGST, line.CESS, line.VATPERCENT)));
  const RATE = numeric(line.QNTY) ? fixed2(numeric(net) / numeric(line.QNTY)) : line.RATE;
  const tax = taxes(net, line);
  const rest = fixed2(paid - numeric(tax.c_cgst) - numeric(tax.c_sgst));
  const again = rounded(sum(rest, tax.c_cgst, tax.c_sgst, tax.c_vat, tax.c_cess));
  const AMT = fixed2(numeric(rest) + rounded(orgamt - again - numeric(DISCAMT)));
  const amttax = orgamt - numeric(DISCAMT);
  return { orgamt, DISCAMT, AMT, AMTAD: AMT, ...tax, amttax, RATE, ...unitPrice(line, RATE, tax) };
}

/** Limits a typed discount to the highest one that may be given. */
export const discountWithin = (typed: Amount, limit: Amount): Amount =>
  numeric(typed) > numeric(limit) ? limit : typed;

/** Limits a typed percent in the same way. A negative percent would raise the price, so it is removed. */
export const percentWithin = (typed: Amount, limit: Amount): Amount =>
  numeric(typed) < 0 ? '' : discountWithin(typed, limit);

/** The amounts of a line that are summed up for the bill. */
type Summed = Partial<
  Record<'AMT' | 'DISCAMT' | 'amttax' | 'c_sgst' | 'c_cgst' | 'c_igst' | 'c_cess' | 'c_vat', Amount>
>;

/** The totals of the bill. The grand total is rounded to whole units of money, and `rnd` is the difference. */
export function totals(lines: Summed[]) {
  const of = (column: keyof Summed): number => sum(...lines.map(line => line[column]));
  // Floating-point sums can end just below a half: 8.50 would become 8 or 9, depending on the order of the lines.
  const exact = Number(of('amttax').toFixed(6));
  const whole = Math.round(exact);
  return {
    gtotal: fixed2(whole),
    rnd: fixed2(whole - exact),
    sgst_tot: fixed2(of('c_sgst')),
    cgst_tot: fixed2(of('c_cgst')),
    igst_tot: fixed2(of('c_igst')),
    cess_tot: fixed2(of('c_cess')),
    vat_tot: of('c_vat'),
    itm_tot: lines.reduce((total, { AMT }) => rounded(total + numeric(AMT)), 0),
    tot_disc: of('DISCAMT'),
    tot_tax: rounded(sum(...lines.flatMap(({ c_sgst, c_cgst, c_cess, c_vat }) => [c_sgst, c_cgst, c_cess, c_vat]))),
  };
}
