/** Sums of money. Binary fractions can't hold 1.15 or 0.1, so what they leave over is rounded away first. */

/** An amount as fields and the service take it: some are stored with commas. */
export const bare = <Value>(value: Value): Value | string =>
  typeof value === 'string' ? value.replaceAll(',', '') : value;

/** The number that a value of the service or of a field stands for, also one with commas; nothing counts as 0. */
export const numeric = (value: unknown): number => Number(bare(value)) || 0;

/** Two decimals, halves up as they are written: 1.15 × 0.5 is 0.58. */
export const round2 = (value: number): number => Math.round(Number((value * 100).toPrecision(15))) / 100;

export const lineAmount = (rate: unknown, quantity: unknown): number => round2(numeric(rate) * numeric(quantity));

/** All decimals that the amounts have, but 0.1 and 0.2 are 0.3. */
export function sum(values: readonly unknown[]): number {
  const total = values.reduce<number>((before, value) => before + numeric(value), 0);
  return Math.round(total * 1e6) / 1e6;
}

/** Lakhs and crores are told apart by their commas. */
const written = new Intl.NumberFormat('en-IN', {
  minimumFractionDigits: 2,
  maximumFractionDigits: 2,
  useGrouping: 'min2',
});
const asGiven = new Intl.NumberFormat('en-IN', { maximumFractionDigits: 2 });

/**
 * An amount as the screen shows it, in columns and totals: with two decimals, from 10,000 on with commas. What is no number
 * stays as it is. Fields, spreadsheets and the service take bare numbers.
 */
export function money(value: unknown): string {
  if (!String(value ?? '').trim() || Number.isNaN(Number(value))) return String(value ?? '');
  // Adding 0 takes the sign off a nothing.
  return written.format(round2(Number(value)) + 0);
}

/** The same for what is shown with the decimals that it has, as whole sums and the rates of a list. */
export const grouped = (value: unknown): string =>
  Math.abs(Number(value)) >= 10_000 ? asGiven.format(Number(value)) : String(value ?? '');
