/** Arithmetic for money. Binary fractions can't hold 1.15 or 0.1 exactly, so their small errors are rounded away. */

/** Removes the commas with which some amounts are stored: neither number fields nor the server accept them. */
export const bare = <Value>(value: Value): Value | string =>
  typeof value === 'string' ? value.replaceAll(',', '') : value;

/** The number in a value of the server or of a field, with or without commas. Anything else counts as 0. */
export const numeric = (value: unknown): number => Number(bare(value)) || 0;

/** Rounds to two decimals, with halves up as on paper: 1.15 × 0.5 is 0.575, and so 0.58. */
export const round2 = (value: number): number => Math.round(Number((value * 100).toPrecision(15))) / 100;

export const lineAmount = (rate: unknown, quantity: unknown): number => round2(numeric(rate) * numeric(quantity));

/** Adds up the amounts. Their decimals are kept, but 0.1 and 0.2 make 0.3, without a binary residue. */
export function sum(values: readonly unknown[]): number {
  const total = values.reduce<number>((before, value) => before + numeric(value), 0);
  return Math.round(total * 1e6) / 1e6;
}

/** The Indian format, with commas for lakhs and crores: 31,84,532.40. */
const written = new Intl.NumberFormat('en-IN', {
  minimumFractionDigits: 2,
  maximumFractionDigits: 2,
  useGrouping: 'min2',
});
const asGiven = new Intl.NumberFormat('en-IN', { maximumFractionDigits: 2 });

/**
 * An amount as columns and totals on the screen show it: with two decimals, and with commas from 10,000 on. A text that
 * is no number stays as it is. Fields, spreadsheets and the server need the plain number instead.
 */
export function money(value: unknown): string {
  if (!String(value ?? '').trim() || Number.isNaN(Number(value))) return String(value ?? '');
  // Adding 0 turns -0 into 0.
  return written.format(round2(Number(value)) + 0);
}

/** Like `money`, but with only the decimals that the value has, as for whole sums and the rates of a list. */
export const grouped = (value: unknown): string =>
  Math.abs(Number(value)) >= 10_000 ? asGiven.format(Number(value)) : String(value ?? '');
