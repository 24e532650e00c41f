import { readDate } from '../../src/platform/dates';
import type { SaveReply } from '../../src/session/rows/common';
import type { Call } from '../call';
import type { Company, ExpenseEntry } from '../tables';

/** An administrator sees everybody's entries, all others their own, whatever the request asks for. */
export function seenEntries({ company, user }: Call): ExpenseEntry[] {
  if (user.agent_dealer === 'ADMIN') return company.expenses;
  return company.expenses.filter(({ USR }) => USR === user.USR);
}

/** Whether a value is the asked one, which may be typed; "ALL", or nothing asked, means any. */
export const isAsked = (asked: string, value: string): boolean =>
  ['', 'all', value.toLowerCase()].includes(asked.trim().toLowerCase());

/** What a user collected from a customer since a moment, such as the check-in there. */
export function collectedFrom({ expenses }: Company, usr: string, party: string, since: string): number {
  const from = readDate(since);
  return expenses
    .filter(
      ({ COLLECTION_EXPENSE, USR, PARTY }) => COLLECTION_EXPENSE === 'COLLECTION' && USR === usr && PARTY === party,
    )
    .filter(({ DTTM }) => readDate(DTTM) >= from)
    .reduce((sum, { AMT }) => sum + AMT, 0);
}

/** Points an entry of the caller to a picture of the picture store. */
export function linkExpensePicture({ company, user, data, text }: Call): SaveReply {
  const row = company.expenses.find(({ SNO, USR }) => USR === user.USR && SNO === text('sno'));
  const [, name = ''] = /^\/files\/([\w.]+)$/.exec(text('filepath')) ?? [];
  if (!row || !data.files.get(name)) return { status: 'error', message: 'The picture was not found.' };
  row.IMG = text('filepath');
  return { status: 'success', message: 'Image saved successfully' };
}
