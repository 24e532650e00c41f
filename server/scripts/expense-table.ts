import { readDate } from '../../src/platform/dates';
import type { Company } from '../data';
import type { ExpenseEntry } from '../demo/features/expenses';
import type { Call } from '../call';

/** An administrator sees everybody's entries, all others their own, whatever the request asks for. */
export function seenEntries({ company, user }: Call): ExpenseEntry[] {
  if (user.agent_dealer === 'ADMIN') return company.expenses;
  return company.expenses.filter(({ USR }) => USR === user.USR);
}

/** Whether a value is the asked one; "ALL", or nothing asked, means any. */
export const isAsked = (asked: string, value: string): boolean => !asked || asked === 'ALL' || asked === value;

/** Keeps the entries of the asked days; an end that is left open bounds nothing. */
export function inAskedDays({ text }: Call, rows: ExpenseEntry[]): ExpenseEntry[] {
  const [from, to] = [text('fdt'), text('tdt')].map(day => (day ? readDate(day).getTime() : NaN));
  return rows.filter(({ DT }) => {
    const day = readDate(DT).getTime();
    return !(day < from) && !(day > to);
  });
}

export const sumOf = (rows: { AMT: number }[]): number =>
  Math.round(rows.reduce((sum, { AMT }) => sum + AMT, 0) * 100) / 100;

/** What a user collected from a customer since a moment, such as the check-in there. */
export const collectedFrom = ({ expenses }: Company, usr: string, party: string, since: string): number =>
  sumOf(
    expenses.filter(
      ({ COLLECTION_EXPENSE, USR, PARTY, DTTM }) =>
        COLLECTION_EXPENSE === 'COLLECTION' && USR === usr && PARTY === party && readDate(DTTM) >= readDate(since),
    ),
  );
