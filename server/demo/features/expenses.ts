import { getDtTmNew, getFormatDt, readDate } from '../../../src/platform/dates';
import type { GentblRow } from '../../../src/session/rows/common';
import type { Company, ExpenseEntry } from '../../tables';

const spent: [CTG: string, merchants: string[], price: number, remark: string][] = [
  ['Fuel', ['Shree Fuels', 'Highway Petrol Pump'], 620, 'Petrol for the round'],
  ['Food & Stay', ['Hotel Amber', 'Sagar Lodge'], 1450, 'One night with dinner'],
  ['Taxi', ['City Cabs'], 280, 'From the station to the customer'],
  ['Parking', ['Metro Parking'], 40, 'Half a day'],
  ['Courier', ['Blue Arrow Couriers'], 165, 'Samples to the customer'],
  ['Stationery', ['Janpath Papers'], 210, 'Receipt books'],
  ['Repairs', ['Lakshmi Motors'], 890, 'Brake pads'],
  ['Phone', ['Talk Point'], 299, "Month's recharge"],
];

const day = 86_400_000;
/** Three months, in days. */
const months = 92;
/** The number sequences for collections, by edition. The other editions have only the usual one. */
const sequences: Record<string, string[]> = { MARKETING: ['RCT', 'CHQ'], DORVIK: ['RCT', 'CHQ'] };
const usual = ['RCT'];

const counterOf = (sequence: string): string => `COLLECTION ${sequence}`;

/** The number that the next collection of a sequence gets. */
export const nextOf = ({ counters }: Company, sequence: string): number => (counters[counterOf(sequence)] ?? 0) + 1;

/** Takes the sequence's next number for a user's collection. */
export function takeNumber(company: Company, sequence: string, USR: string): string {
  const number = nextOf(company, sequence);
  company.counters[counterOf(sequence)] = number;
  return `${sequence}-${USR}-${number}`;
}

/** Draws the photo of a bill, since the demo's expenses have no real photos. */
const bill = (merchant: string, amount: number): string =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="240" height="300" viewBox="0 0 240 300" font-family="monospace">` +
      `<rect width="240" height="300" fill="#d9d3c7"/><path d="M30 20h180v260H30z" fill="#fff"/><text x="44" y="60"` +
      ` font-size="13">${merchant}</text><path d="M44 90h150M44 120h150M44 150h150" stroke="#bbb"/>` +
      `<text x="44" y="210" font-size="20">Rs. ${amount}</text></svg>`,
  )}`;

function entriesOf(company: Company, USR: string, person: number): ExpenseEntry[] {
  const customers = company.parties.slice(-8);
  const series = sequences[company.edition] ?? usual;
  const noon = new Date().setHours(12, 0, 0, 0);
  return Array.from({ length: months }, (_, i) => months - 1 - i).flatMap<ExpenseEntry>(ago => {
    const turn = ago + person * 3;
    // Each user has an expense every second day, and a collection every fourth day.
    const [spends, collects] = [turn % 2 === 0, turn % 4 === 1];
    if (!spends && !collects) return [];
    const at = noon - ago * day;
    const common = {
      SNO: '',
      USR,
      VAR1: 'EXPENSE' as const,
      DT: getFormatDt(at),
      DTTM: getDtTmNew(at),
      LATI: '28.6139',
      LNG: '77.2090',
    };
    if (collects) {
      const [AMT, PYMTMODE] = [500 + (turn % 9) * 250, ['Cash', 'Cheque', 'Online'][turn % 3]];
      const own = { COLLECTION_EXPENSE: 'COLLECTION' as const, CTG: '', TRANSACTID: '', IMG: '' };
      const PARTY = customers[turn % customers.length].PARTY ?? '';
      const REMARK_TO = takeNumber(company, series[turn % series.length], USR);
      return [{ ...common, ...own, PARTY, AMT, PYMTMODE, REMARKS: `${PYMTMODE} Received for ${AMT}`, REMARK_TO }];
    }
    const [CTG, merchants, price, REMARKS] = spent[(turn / 2) % spent.length];
    const PARTY = merchants[turn % merchants.length];
    const AMT = price + (turn % 7) * 10;
    const own = { COLLECTION_EXPENSE: 'EXPENSE' as const, TRANSACTID: CTG === 'Fuel' ? 'BIKE' : '', REMARK_TO: '' };
    const IMG = ago % 3 ? bill(PARTY, AMT) : '';
    return [{ ...common, ...own, PARTY, CTG, AMT, PYMTMODE: turn % 5 ? 'Cash' : 'E-wallet', REMARKS, IMG }];
  });
}

const list = (TYPE: string, names: string[]): GentblRow[] => names.map(NAME => ({ TYPE, NAME }));

/** Adds expenses and collections to a demo company. */
export function addExpenses(company: Company): void {
  // In the edition PROJECT, the expenses page has no collections.
  company.login['expense_colyn'] = company.edition === 'PROJECT' ? 'N' : 'Y';
  company.settings.push(
    ...list(
      'EXPENSE CTG',
      spent.map(([name]) => name),
    ),
    ...list('EXPENSE COLLECTION SEQUENCE', sequences[company.edition] ?? usual),
  );
  const team = company.users.filter(({ agent_dealer }) => agent_dealer === 'AGENT');
  const rows = team.flatMap(({ USR }, person) => entriesOf(company, USR, person));
  // The entries are numbered by date, as if users had entered them day by day.
  const byDay = rows.map(row => ({ row, at: readDate(row.DTTM).getTime() })).sort((a, b) => a.at - b.at);
  company.expenses = byDay.map(({ row }, place) => ({ ...row, SNO: String(place + 1) }));
  company.counters['EXPENSE'] = company.expenses.length;
}
