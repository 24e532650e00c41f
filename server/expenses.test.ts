import { getDtTmNew, inputDate } from '../src/platform/dates';
import type { ExpenseConsoleRow, ExpenseListRow } from '../src/session/rows/expenses';
import { Call } from './call';
import { freshData } from './data';
import { scripts } from './scripts';
import { expenseReport } from './scripts/expense-report';
import type { Company } from './tables';

const data = freshData();
const company = data.companies.find(({ edition }) => edition === 'MARKETING') as Company;

function ask<T>(name: string, script: string, fields: Record<string, string> = {}): T {
  const user = company.users.find(({ USR }) => USR === name) as Company['users'][number];
  return scripts[script](new Call(data, company, user, `&${new URLSearchParams(fields)}`)) as T;
}

const today = inputDate(Date.now());
const entry = (own: Record<string, string>) => ({
  COLLECTION_EXPENSE: 'COLLECTION',
  UDT: today,
  DT: getDtTmNew(Date.now()),
  PARTY: 'Regal Opticals',
  AMT: '250.5',
  PYMTMODE: 'Cash',
  seq: 'RCT',
  ...own,
});
const nextNumber = () => ask<{ BLNO: number }[]>('RAVI', 'expense_sequence.php')[0].BLNO;

it('gives a collection one number, however often it is sent', () => {
  const next = nextNumber();
  const saves = ['k1', 'k1', 'k2'].map(SAVE_KEY => ask<{ sno: string }>('RAVI', 'expenses.php', entry({ SAVE_KEY })));
  expect(saves[1].sno).toBe(saves[0].sno);
  expect(nextNumber()).toBe(next + 2);
  const numbered = [next, next + 1].map(number => ({ REMARK_TO: `RCT-RAVI-${number}`, AMT: 250.5 }));
  expect(company.expenses.slice(-2)).toMatchObject(numbered);
});

it.each([
  ['Enter Valid Date', { UDT: inputDate(Date.now() + 2 * 86_400_000) }],
  ['Enter Amount', { AMT: '' }],
  ['Enter Amount', { AMT: '5 apples' }],
  ['Select Category', { COLLECTION_EXPENSE: 'EXPENSE' }],
])('refuses with "%s"', (message, own) => {
  const before = company.expenses.length;
  expect(ask('RAVI', 'expenses.php', entry(own))).toEqual({ status: 'Error', message });
  expect(company.expenses).toHaveLength(before);
});

it("shows others' entries only to administrators, and lets only owners add pictures", () => {
  const usersOf = (name: string, expuser: string) => {
    const { EXPENSES } = ask<{ EXPENSES: ExpenseConsoleRow[] }>(name, 'expconsole.php', { mode: 'EXPENSE', expuser });
    return [...new Set(EXPENSES.map(({ USR }) => USR))];
  };
  expect(usersOf('RAVI', 'AMIT')).toEqual(['RAVI']);
  expect(usersOf('ADMIN', 'Amit ')).toEqual(['AMIT']);
  expect(usersOf('ADMIN', 'ALL').length).toBeGreaterThan(5);
  const spent = company.expenses.filter(({ USR, CTG }) => USR === 'RAVI' && CTG).length;
  expect(ask('RAVI', 'expconsole.php', { mode: 'EXPENSE' })).toMatchObject({ COUNT: spent });
  expect(ask<{ EXPENSE: object[] }>('RAVI', 'expDashDet.php').EXPENSE).toHaveLength(spent);

  data.files.put('bill.jpg', Buffer.from('x'));
  const { EXPENSE } = ask<{ EXPENSE: ExpenseListRow[] }>('RAVI', 'expense_view.php');
  expect(EXPENSE).toHaveLength(company.expenses.filter(({ USR }) => USR === 'RAVI').length);
  const [{ SNO }] = EXPENSE;
  const link = (name: string) =>
    ask<{ status: string }>(name, 'imagepath_update.php', {
      sno: SNO,
      filepath: '/files/bill.jpg',
      form_type: 'expense',
    }).status;
  expect([link('AMIT'), link('RAVI')]).toEqual(['error', 'success']);
});

it('shows at the open visit what its user has collected there since the check-in', () => {
  const [before, now] = [Date.now() - 3_600_000, Date.now()].map(getDtTmNew);
  ask('SUNIL', 'visitat_receipt.php', { PARTY: 'Regal Opticals', DT: now.split(' ')[0], dttm: now });
  ask('SUNIL', 'expenses.php', entry({}));
  ask('SUNIL', 'expenses.php', entry({ COLLECTION_EXPENSE: 'EXPENSE', CTG: 'Fuel' }));
  ask('SUNIL', 'expenses.php', entry({ DT: before }));
  ask('AMIT', 'expenses.php', entry({}));
  expect(ask('SUNIL', 'getcurrent_party_detail.php')).toMatchObject({ COLLECTION_DETAIL: { AMT: 250.5 } });
});

it('counts entries without a merchant as another merchant', () => {
  company.expenses = company.expenses.filter(({ USR }) => USR !== 'JOSEPH');
  const count = () => ask<{ COUNT: number }>('JOSEPH', 'expconmrc.php').COUNT;
  const counts = ['Shree Fuels', 'Shree Fuels', ''].map(PARTY => {
    ask('JOSEPH', 'expenses.php', entry({ PARTY }));
    return count();
  });
  expect(counts).toEqual([1, 1, 2]);
});

it('groups reports by user or by day, with sums', () => {
  const rows = [
    { USR: 'AMIT', UDT: '01-JAN-2026', CTG: 'Fuel', AMT: 10.1 },
    { USR: 'RAVI', UDT: '01-JAN-2026', CTG: 'Taxi', AMT: '20.2' },
    { USR: 'RAVI', UDT: '02-JAN-2026', CTG: 'Taxi', AMT: 5 },
  ];
  const sums = (mode: string) => {
    const { groups, sum, columns } = expenseReport(key => ({ data1: JSON.stringify(rows), mode })[key] ?? '');
    return [...groups.map(group => [group.name, group.sum]), sum, columns.map(([name]) => name).join()];
  };
  expect(sums('USERWISE')).toEqual([['AMIT', 10.1], ['RAVI', 25.2], 35.3, 'UDT,CTG,AMT']);
  expect(sums('DATEWISE')).toEqual([['01-JAN-2026', 30.3], ['02-JAN-2026', 5], 35.3, 'USR,CTG,AMT']);
});
