import { readDate } from '../../src/platform/dates';
import type { SaveReply } from '../../src/session/rows/common';
import type { Call } from '../call';
import type { Company, ExpenseEntry } from '../tables';

/** The entries that the user may see: their own, or all for an administrator. */
export function seenEntries({ company, user }: Call): ExpenseEntry[] {
  if (user.agent_dealer === 'ADMIN') return company.expenses;
  return company.expenses.filter(({ USR }) => USR === user.USR);
}

/** Whether a value matches a filter, ignoring upper and lower case. An empty filter or "ALL" matches everything. */
export const isAsked = (asked: string, value: string): boolean =>
  ['', 'all', value.toLowerCase()].includes(asked.trim().toLowerCase());

/** The amount that a user has collected from a customer since a given time, such as the check-in there. */
export function collectedFrom({ expenses }: Company, usr: string, party: string, since: string): number {
  const from = readDate(since);
  return expenses
    .filter(
      ({ COLLECTION_EXPENSE, USR, PARTY }) => COLLECTION_EXPENSE === 'COLLECTION' && USR === usr && PARTY === party,
    )
    .filter(({ DTTM }) => readDate(DTTM) >= from)
    .reduce((sum, { AMT }) => sum + AMT, 0);
}

/** Links an uploaded picture to one of the user's entries. */
export function linkExpensePicture({ company, user, data, text }: Call): SaveReply {
  const row = company.expenses.find(({ SNO, USR }) => USR === user.USR && SNO === text('sno'));
  const [, name = ''] = /^\/files\/([\w.]+)$/.exec(text('filepath')) ?? [];
  if (!row || !data.files.get(name)) return { status: 'error', message: 'The picture was not found.' };
  row.IMG = text('filepath');
  return { status: 'success', message: 'Image saved successfully' };
}
