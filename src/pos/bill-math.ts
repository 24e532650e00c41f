import { numeric } from '../platform/money';

/**
 * What a bill comes to, to the paisa. Amounts travel as texts of two decimals: each is rounded where it stands here, and
 * nowhere else.
 */
export type Amount = string | number | null | undefined;

/** An empty or unreadable value counts as nothing. */
export const num = numeric;

export function fixed2(value: number): string {
  const text = value.toFixed(2);
  return text === '-0.00' ? '0.00' : text;
}

const rounded = (value: number): number => Number(fixed2(value));
const share = (amount: number, percent: Amount): string => fixed2((amount * num(percent)) / 100);
const sum = (...amounts: Amount[]): number => amounts.reduce<number>((total, amount) => total + num(amount), 0);

/** What the price of a line depends on. */
export interface Priced {
  QNTY?: Amount;
  RATE?: Amount;
  /** The unit's price with its taxes, on a line whose rate includes them. */
  org_rate?: Amount;
  DISCOUNT?: Amount;
  DISCAMT?: Amount;
  VATPERCENT?: Amount;
  CESS?: Amount;
  SGST?: Amount;
  CGST?: Amount;
}

/** Whether a percent was given, be it "0". The plain number 0 stands for none. */
export const hasPercent = (percent: Amount): boolean => percent != null && percent !== '' && percent !== 0;

/** The taxes on a net amount: either VAT, and a cess on the VAT, or the two halves of GST. */
function taxes(net: Amount, line: Priced) {
  const none = { c_vat: 0, c_cess: 0, c_sgst: 0, c_cgst: 0, c_igst: 0 };
  if (num(line.VATPERCENT)) {
    const c_vat = share(num(net), line.VATPERCENT);
    return { ...none, c_vat, c_cess: share(num(c_vat), line.CESS) };
  }
  return { ...none, c_sgst: share(num(net), line.SGST), c_cgst: share(num(net), line.CGST) };
}

/** A unit's rate with its taxes, in whole units of money. Without a quantity, or with VAT, there is none. */
function unitPrice(line: Priced, rate: Amount, { c_cgst, c_sgst }: ReturnType<typeof taxes>) {
  if (!num(line.QNTY) || num(line.VATPERCENT)) return {};
  return { ratewithtaxes: Math.round(num(rate) + sum(c_cgst, c_sgst) / num(line.QNTY)) };
}

/** An amount typed as a discount. On a return, whose amounts are all negative, it lowers what is paid back. */
const typedOn = (amount: number, typed: Amount): Amount => (num(typed) * amount < 0 ? -num(typed) : typed);

/** A line whose rate excludes the taxes. An amount typed as its discount holds only while nothing else of it changes. */
export function exclusive(line: Priced, typedDiscount = false) {
  const AMT = num(line.RATE) * num(line.QNTY);
  const ofPercent = line.DISCOUNT == null || line.DISCOUNT === 0 ? 0 : share(AMT, line.DISCOUNT);
  const DISCAMT = typedDiscount ? typedOn(AMT, line.DISCAMT) : ofPercent;
  const AMTAD = fixed2(AMT - num(DISCAMT));
  const tax = taxes(AMTAD, line);
  const amttax = fixed2(sum(AMTAD, tax.c_sgst, tax.c_cgst, tax.c_igst, tax.c_vat, tax.c_cess));
  return { AMT, DISCAMT, AMTAD, ...tax, amttax, ...unitPrice(line, line.RATE, tax) };
}

/**
 * A line whose rate includes the taxes: what the customer pays is fixed, and the net amount is found backwards. It takes
 * up what the roundings leave, so that net and taxes always make the price again.
 */
export function inclusive(line: Priced) {
  const orgamt = num(line.org_rate) * num(line.QNTY);
  const gross = num(fixed2(orgamt));
  const DISCAMT = hasPercent(line.DISCOUNT) ? share(gross, line.DISCOUNT) : typedOn(gross, line.DISCAMT ?? 0);
  const paid = rounded(gross - num(DISCAMT));
  const net = fixed2((100 * paid) / (100 + sum(line.SGST, line.CGST, line.CESS, line.VATPERCENT)));
  const RATE = num(line.QNTY) ? fixed2(num(net) / num(line.QNTY)) : line.RATE;
  const tax = taxes(net, line);
  const rest = fixed2(paid - num(tax.c_cgst) - num(tax.c_sgst));
  const again = rounded(sum(rest, tax.c_cgst, tax.c_sgst, tax.c_vat, tax.c_cess));
  const AMT = fixed2(num(rest) + rounded(orgamt - again - num(DISCAMT)));
  const amttax = orgamt - num(DISCAMT);
  return { orgamt, DISCAMT, AMT, AMTAD: AMT, ...tax, amttax, RATE, ...unitPrice(line, RATE, tax) };
}

/** What a discount comes to: what was typed, or the most that may be given. */
export const discountWithin = (typed: Amount, limit: Amount): Amount => (num(typed) > num(limit) ? limit : typed);

/** The same for a percent. Below 0 it would raise the price. */
export const percentWithin = (typed: Amount, limit: Amount): Amount =>
  num(typed) < 0 ? '' : discountWithin(typed, limit);

/** The amounts of a line that its bill adds up. */
type Summed = Partial<
  Record<'AMT' | 'DISCAMT' | 'amttax' | 'c_sgst' | 'c_cgst' | 'c_igst' | 'c_cess' | 'c_vat', Amount>
>;

/** The bill's totals. The grand total is in whole units of money; `rnd` is what that adds or takes. */
export function totals(lines: Summed[]) {
  const of = (column: keyof Summed): number => sum(...lines.map(line => line[column]));
  // Binary fractions add up to a little less than a half: 8.50 must not become 8 in one order of the lines and 9 in another.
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
    itm_tot: lines.reduce((total, { AMT }) => rounded(total + num(AMT)), 0),
    tot_disc: of('DISCAMT'),
    tot_tax: rounded(sum(...lines.flatMap(({ c_sgst, c_cgst, c_cess, c_vat }) => [c_sgst, c_cgst, c_cess, c_vat]))),
  };
}
