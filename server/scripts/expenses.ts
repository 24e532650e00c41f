import { getFormatDt, readDate } from '../../src/platform/dates';
import type {
  CollectionSequenceRow,
  ExpenseConsoleReply,
  ExpenseConsoleRow,
  ExpenseDetailRow,
  ExpenseListReply,
  ExpenseListRow,
  ExpenseMerchantsReply,
  ExpenseSaveReply,
  ExpenseUsersReply,
} from '../../src/session/rows/expenses';
import { Call, changes, Scripts } from '../call';
import { nextOf, takeNumber } from '../demo/features/expenses';
import { presentName } from '../party-table';
import { keepPicture } from '../services';
import { expenses } from './analysis-days';
import { inPeriod } from './analysis-rows';
import { expenseSheet } from './expense-report';
import { isAsked, seenEntries } from './expense-table';
import type { ExpenseEntry } from '../tables';

const isSequence = (call: Call, name: string): boolean =>
  call.settings('EXPENSE COLLECTION SEQUENCE').some(({ NAME }) => NAME === name);

/** Returns why an entry can't be saved, or undefined. The form makes the same checks. */
function refusal({ text }: Call): string | undefined {
  const day = readDate(text('UDT'));
  if (Number.isNaN(day.getTime())) return 'Select Date';
  if (day > new Date()) return 'Enter Valid Date';
  if (!text('AMT').trim() || !Number.isFinite(Number(text('AMT')))) return 'Enter Amount';
  if (text('COLLECTION_EXPENSE') !== 'COLLECTION' && !text('CTG')) return 'Select Category';
  return text('PYMTMODE') ? undefined : 'Select Payment Mode';
}

/** Gives a collection the next number of its sequence. A repeated save keeps the number that it has. */
function numberOf({ company, user }: Call, sequence: string, held: string): string {
  if (!sequence) return '';
  return held.startsWith(`${sequence}-`) ? held : takeNumber(company, sequence, user.USR);
}

function save(call: Call): ExpenseSaveReply {
  const { company, user, data, text } = call;
  const refused = refusal(call);
  if (refused) return { status: 'Error', message: refused };
  const isCollection = text('COLLECTION_EXPENSE') === 'COLLECTION';
  const empty = { SNO: '', USR: user.USR, REMARK_TO: '', IMG: '' };
  const row = call.once(company.expenses, 'SNO', () => ({ ...empty, SNO: call.next('EXPENSE') }) as ExpenseEntry);
  const sequence = isCollection && isSequence(call, text('seq')) ? text('seq') : '';
  Object.assign(row, {
    VAR1: 'EXPENSE',
    COLLECTION_EXPENSE: isCollection ? 'COLLECTION' : 'EXPENSE',
    DT: getFormatDt(text('UDT')),
    DTTM: text('DT'),
    PARTY: presentName(call, text('PARTY').trim()),
    // Collections have neither, but the form may still send what was chosen for an expense.
    CTG: isCollection ? '' : text('CTG'),
    TRANSACTID: isCollection ? '' : text('transport'),
    AMT: Number(text('AMT')),
    PYMTMODE: text('PYMTMODE'),
    REMARKS: text('REMARKS'),
    REMARK_TO: numberOf(call, sequence, row.REMARK_TO),
    LATI: text('LATI'),
    LNG: text('LNG'),
    ...(text('IMG') && { IMG: keepPicture(data, text('IMG')) }),
  } satisfies Partial<ExpenseEntry>);
  return { status: 'Success', message: `${isCollection ? 'Collection' : 'Expense'} saved successfully`, sno: row.SNO };
}

const sequences = (call: Call): CollectionSequenceRow[] =>
  call
    .settings('EXPENSE COLLECTION SEQUENCE')
    .map(({ NAME = '' }) => ({ NAME: NAME ?? '', BLNO: nextOf(call.company, NAME ?? '') }));

/** The caller's own entries, newest first. Collections have no category, so that column says "Collection". */
function ownEntries({ company, user }: Call): ExpenseListReply {
  const own = company.expenses.filter(({ USR }) => USR === user.USR);
  const EXPENSE = own.reverse().map<ExpenseListRow>(row => ({
    SNO: row.SNO,
    PARTY: row.PARTY,
    REMARKS: row.REMARKS,
    PYMTMODE: row.PYMTMODE,
    UDT: row.DT,
    CTG: row.CTG || 'Collection',
    AMT: row.AMT,
    TRANSACTID: row.TRANSACTID,
    IMGL: row.IMG ? 'EXIST' : 'NOT EXIST',
    IMG: row.IMG,
  }));
  return { EXPENSE };
}

/** The expenses or the collections that the caller may see; without a mode, both. */
const ofMode = (call: Call, mode: string): ExpenseEntry[] =>
  seenEntries(call).filter(({ COLLECTION_EXPENSE }) => !mode || COLLECTION_EXPENSE === mode);

const distinct = (values: string[]): string[] => [...new Set(values)].filter(Boolean).sort();

function users(call: Call): ExpenseUsersReply {
  const names = distinct(ofMode(call, call.text('mode')).map(({ USR }) => USR));
  return { STATUS: 'success', MESSAGE: '', COUNT: names.length, USERS: names.map(USR => ({ USR })) };
}

/**
 * The merchants for the console's filter. COUNT includes entries without one, since the console selects a merchant by
 * itself if there is only one.
 */
function merchants(call: Call): ExpenseMerchantsReply {
  const parties = ofMode(call, call.text('mode')).map(({ PARTY }) => PARTY);
  const COUNT = new Set(parties).size;
  return { STATUS: 'success', MESSAGE: '', COUNT, MERCHANTS: distinct(parties).map(MERCHANTS => ({ MERCHANTS })) };
}

/** A row of the console. Companies with the `db_typ` "P" store pictures as files, and send their paths. */
function consoleRow({ company }: Call, row: ExpenseEntry): ExpenseConsoleRow {
  const { SNO, USR, DT, PARTY, CTG, AMT, PYMTMODE, TRANSACTID, REMARKS, REMARK_TO, VAR1, IMG } = row;
  const picture = company.login.db_typ === 'P' ? { FLAT_IMG_EXISTS: IMG ? 'Y' : 'N', IMG_PATH1: IMG } : { IMG };
  return { SNO, USR, UDT: DT, PARTY, CTG, AMT, PYMTMODE, TRANSACTID, REMARKS, REMARK_TO, VAR1, ...picture };
}

/** The entries that match the console's filters, sorted by day. Only administrators can choose the user. */
function askedEntries(call: Call, mode: string): ExpenseEntry[] {
  const usr = call.user.agent_dealer === 'ADMIN' ? call.text('expuser') : '';
  const merchant = call.text('merchant');
  const rows = inPeriod(call, ofMode(call, mode)).filter(
    ({ USR, PARTY }) => isAsked(usr, USR) && isAsked(merchant, PARTY),
  );
  const byDay = rows.map(row => ({ row, day: readDate(row.DT).getTime() }));
  return byDay.sort((a, b) => a.day - b.day).map(({ row }) => row);
}

function consoleEntries(call: Call): ExpenseConsoleReply {
  const EXPENSES = askedEntries(call, call.text('mode')).map(row => consoleRow(call, row));
  return { STATUS: 'success', MESSAGE: '', COUNT: EXPENSES.length, EXPENSES };
}

/** The rows of a report, sorted by user and day or only by day. */
function reportRows(call: Call): ExpenseConsoleReply {
  const rows = askedEntries(call, call.text('expense_collection')).map(row => ({
    ...consoleRow(call, row),
    // Reports print no pictures.
    IMG: '',
    IMG_PATH1: '',
  }));
  if (call.text('mode') === 'USERWISE') rows.sort((a, b) => (a.USR ?? '').localeCompare(b.USR ?? ''));
  return { STATUS: 'success', MESSAGE: '', COUNT: rows.length, EXPENSES: rows };
}

/** The requested user's expenses, of one category or of all. The caller must be allowed to see that user's work. */
function ofCategory(call: Call): { EXPENSE: ExpenseDetailRow[] } {
  const rows = expenses(call).filter(({ CTG }) => [CTG, ''].includes(call.text('ctg')));
  return { EXPENSE: rows.map(({ DT, PARTY, AMT }) => ({ DT, PARTY, AMT })) };
}

/** Scripts for expenses and collections. */
export const expenseScripts: Scripts = {
  'expenses.php': changes(save),
  'expenses31jul.php': changes(save),
  'expense_sequence.php': sequences,
  'expense_view.php': ownEntries,
  'expconuser.php': users,
  'expconmrc.php': merchants,
  'expconsole.php': consoleEntries,
  'expconsoleRprt.php': reportRows,
  'collectionExcel.php': expenseSheet,
  'expDashDet.php': ofCategory,
};
