import { readDate } from '../platform/dates';
import { money, numeric } from '../platform/money';
import { UserService } from '../session/user/user.service';
import type { Bill } from './bill';
import { BillLine, isOverdrawn, isSet } from './bill-line';
import { fixed2, totals } from './bill-math';
import type { Masters } from './masters';
import { isShort, shortage } from './stock';

/** Why a bill can't be saved, and which field must be corrected. */
export interface Refusal {
  text: string;
  /** The title of the alert that shows the text. Without a title, the text is shown as a toast. */
  header?: string;
  /** The `name` of the field that must be corrected. */
  field?: string;
  /** Set if the payment must be changed. */
  payment?: true;
}

type Check = readonly [unfit: unknown, text: string, rest?: Omit<Refusal, 'text'>];

const first = (checks: Check[]): Refusal | undefined => {
  const failed = checks.find(([unfit]) => unfit);
  return failed && { text: failed[1], ...failed[2] };
};

export const quantityField = (bill: Bill, line: BillLine): string => `qnty-${bill.lists.indexOf(line)}`;
export const rateField = (bill: Bill, line: BillLine): string => `rate-${bill.lists.indexOf(line)}`;

const mismatch = 'Something went wrong.Item total not matched with grand total.Click clear button to regenerate bill.';

/** Checks the lines, beginning with the lowest one, which the cashier entered first. */
export function checkLines(
  bill: Bill,
  masters: Masters,
  /** Whether items are checked against their own stock. */
  ownStock: boolean,
  warn: (text: string) => void,
): Refusal | undefined {
  const { selectedcode, veg_flg, stockchk, stockval } = masters;
  const lines = bill.lists.filter(({ NAME }) => NAME);
  const missing = first([
    [bill.restaurant, 'Please Select Floor no.'],
    [bill.lacksParty, bill.slt_party],
    [!selectedcode, 'Select Department'],
    [isNaN(readDate(bill.todt).getTime()), 'Incorrect Date format'],
    [!lines.length, 'Enter Items'],
  ]);
  if (missing) return missing;
  for (const line of [...lines].reverse()) {
    const { NAME } = line;
    const refusal = first([
      [!numeric(line.QNTY), `Enter Quantity for ${NAME}`, { field: quantityField(bill, line) }],
      [!numeric(line.RATE), `Enter Rate for ${NAME}`, { field: rateField(bill, line) }],
      // The rate or the quantity may have been lowered after the discount was given.
      [!numeric(line.AMT) || isOverdrawn(line), `Amount cannot be null for ${NAME}`],
      [line.HSNTRSNO == null, 'HSN cannot be null'],
      [veg_flg === 'Y' && isSet(line) && line.VEGCNT === 'N', `Select Veggies, Base, Sauce for ${NAME}`],
    ]);
    if (refusal) return refusal;
    if (!ownStock || !isShort(line, masters)) continue;
    if (stockval !== 'N') warn(shortage(line, masters));
    if (stockchk === 'NOSAVE') return { text: '' };
  }
  return first([[totals(bill.lists).gtotal !== bill.gtotal, mismatch, { header: 'Error' }]]);
}

const payment = { payment: true } as const;

/** Checks whether the bill is paid. `dt` is the day on which it is booked. */
export function checkPayment(bill: Bill, masters: Masters, user: UserService, dt: string): Refusal | undefined {
  const { isCredit, amtrec } = bill;
  const total = numeric(bill.gtotal);
  const named = bill.cshcred === 'CASH' && bill.isWalkIn && masters.cust_chk === 'Y';
  return first([
    [named && bill.totals.tot_disc, 'Select Customer'],
    ...counterChecks(bill, masters),
    [isCredit && !numeric(amtrec) && total, 'Receive Amount First'],
    [
      amtrec !== '' && numeric(fixed2(numeric(amtrec))) < total,
      `Received Amount cannot be less than Rs ${money(bill.gtotal)}`,
      payment,
    ],
    ...cashCardChecks(bill, masters, user),
    [
      masters.chk3 === 'Y' && readDate(dt) < readDate(masters.mxdt),
      'Bill date cannot be less than maximum bill date',
      { header: '' },
    ],
  ]);
}

/** At a counter without a payment step, cash and card must add up to the total. */
function counterChecks(bill: Bill, { pos_payment }: Masters): Check[] {
  if (pos_payment !== 'N' || bill.paidByCashCard) return [];
  const { gcash, gcard, card, retail } = bill;
  const total = numeric(bill.gtotal);
  const cash = bill.cshcred === 'CASH';
  const received = Math.round(gcash - numeric(bill.bal) + gcard);
  return [
    [cash && !card && !gcard && gcash < total, 'Enter Cash', { ...payment, field: 'kcsh' }],
    [cash && card && !gcard && !gcash && total, 'Enter Cash/Card Amount', payment],
    [
      cash && (retail || bill.packing) && received !== Math.round(total),
      'Cash/Card amount should be equal to grand total.',
      payment,
    ],
    [gcard && !card, 'You are required to select card.', payment],
    [retail && total > 0 && gcard > total, 'Card amount cannot be greater than total.', payment],
  ];
}

function cashCardChecks(bill: Bill, { cashcard_list }: Masters, { cashcardyn, live_offline }: UserService): Check[] {
  if (cashcardyn !== 'Y' || !bill.paidByCashCard) return [];
  const rest = { header: 'Error', payment: true } as const;
  // Offline, another bill may have used the card since it was looked up. Only the device's own list knows that.
  const card = live_offline !== 'LIVE' && cashcard_list.find(({ CODE }) => CODE === bill.gcash_cardcode);
  const balance = numeric(card ? card.BAL : bill.gcash_cardbamt);
  return [
    [bill.gcash_cardamt !== numeric(bill.gtotal), 'Cash Card Amount should be equal to Bill Amount.', rest],
    [bill.gcash_cardamt > balance, 'Inadequate Balance. Payment Not Accepted.', rest],
  ];
}
