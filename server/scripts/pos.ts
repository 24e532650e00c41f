import { numeric, sum } from '../../src/platform/money';
import { rateColumn } from '../../src/pos/bill-line';
import type { PosBill, PosQueueEntry } from '../../src/session/offline/entries';
import type { BatchRow } from '../../src/session/rows/pos';
import { Call, changes, Scripts, word, words } from '../call';
import { presentName } from '../party-table';
import { each, outcome } from './offline';
import { posPrintScripts } from './pos-print';

const noItems = 'The bill has no items.';

/**
 * Saves a bill, only once if it is sent repeatedly. Returns its number, or undefined if it has no items or an invalid
 * one.
 */
function saveBill(call: Call, bill: PosBill): string | undefined {
  const { company, user } = call;
  const lines = Array.isArray(bill?.i_data) ? bill.i_data : [];
  if (!lines.length || !lines.every(({ icode, name, qnty }) => icode && name && Number(qnty))) return undefined;
  // Bills of older apps have no save key, and are recognised by their local number.
  const key = word(bill.SAVE_KEY) || word(bill.SNO_LOCAL);
  const earlier = call.earlier(company.bills, 'BLNO', key);
  const BLNO = word(earlier?.['BLNO']) || call.next('BILL');
  // A repeated save first gives back what its earlier attempt charged to a cash card.
  if (earlier) charge(call, earlier as PosBill, -1);
  charge(call, bill);
  // The bill belongs to the user who is logged in, whatever user it names.
  const { party, dt, dttm, deptcode } = words(bill);
  const texts = { party: presentName(call, party), dt, dttm, deptcode };
  const written = { ...bill, ...texts, BLNO, USR: user.USR, loginuser: user.USR };
  call.once(company.bills, 'BLNO', () => ({ BLNO }), written, key);
  markBeat(call, bill);
  return BLNO;
}

const cardOf = ({ company }: Call, { b_data }: PosBill) =>
  company.counterSettings.CASHCARD_LIST?.find(({ CODE }) => CODE && CODE === b_data?.[0]?.cardcode);

/**
 * Whether the cash card's balance is too low for the bill. Another counter may have charged the card in the meantime,
 * or the company withdrawn it. What an earlier attempt of this bill charged is available again. A card that offline
 * counters have overdrawn doesn't block bills that are paid in another way.
 */
function lacksBalance(call: Call, bill: PosBill): boolean {
  const code = bill?.b_data?.[0]?.cardcode;
  if (!code) return false;
  const key = word(bill.SAVE_KEY) || word(bill.SNO_LOCAL);
  const earlier = call.earlier(call.company.bills, 'BLNO', key) as PosBill | undefined;
  const back = earlier?.b_data?.[0]?.cardcode === code ? byCard(earlier) : 0;
  return byCard(bill) > Math.max(back, sum([cardOf(call, bill)?.BAL, back]));
}

/** The name of the first item whose discount exceeds its price. Rounding may add half a paisa to a full discount. */
const overdrawn = ({ i_data = [] }: PosBill): string | undefined =>
  i_data.find(({ rate, szqty2, qnty, itmdscrs }) => {
    const full = numeric(szqty2 || rate) * numeric(qnty);
    return Math.abs(numeric(itmdscrs)) - Math.abs(full) > 0.009;
  })?.name ?? undefined;

/** The amount that a bill charges to its cash card. It is never negative, since returns are refunded in cash. */
const byCard = ({ b_data }: PosBill): number => Math.max(0, numeric(b_data?.[0]?.cardamt));

/** Deducts the bill's payment by cash card from the card's balance, or gives it back if `times` is -1. */
function charge(call: Call, bill: PosBill, times = 1): void {
  const card = cardOf(call, bill);
  if (card) card.BAL = sum([numeric(card.BAL), -times * byCard(bill)]);
}

/** Records an order in the beat from which it was taken, and its date in all beats with the same party. */
function markBeat({ company, user }: Call, { beat_sno, dttm }: PosBill): void {
  const beat = company.beats.find(({ SNO, USERNM }) => beat_sno && SNO === beat_sno && USERNM === user.USR);
  if (!beat) return;
  beat.ORDER_DT = word(dttm);
  for (const row of company.beats) {
    if (row.PARTYNM === beat.PARTYNM) Object.assign(row, { LAST_ORDER_DT: word(dttm), PM_CNT: 1 });
  }
}

/** The quantity that the counter has sold of each item, in addition to what the item's row says. */
export function soldSince({ company }: Call): Map<unknown, number> {
  const sold = new Map<unknown, number>();
  for (const { icode, qnty } of company.bills.flatMap(bill => (bill as PosBill).i_data ?? [])) {
    sold.set(icode, sum([sold.get(icode), qnty]));
  }
  return sold;
}

const batchAnswer = (DATA: BatchRow[], { company }: Call) => ({
  DATA,
  MAXSNO: [{ MAXSNO: String(Math.max(0, ...company.batches.map(({ SNO }) => Number(SNO)))) }],
});

/** Scripts for billing at the counter. */
export const posScripts: Scripts = {
  ...posPrintScripts,

  'P_departlist_pos_app.php': ({ company }) => [company.counter],
  'departlist_pos_substr.php': ({ company }) => [company.counter],
  'P_pos_params.php': ({ company }) => company.counterSettings,
  'P_pos_master.php': ({ company }) =>
    [...new Set(company.items.map(({ CTG }) => CTG).filter(Boolean))].map(CTG => ({
      CTG,
      CIMGS: company.categoryPictures[CTG ?? ''] ?? null,
    })),

  'getphysicalstock.php': call => {
    const code = call.text('CODE');
    const item = call.company.items.find(({ CODE }) => CODE === code);
    if (!item) return { PHYSICAL_STOCK: [] };
    return { PHYSICAL_STOCK: [{ CURSTK: item.CURSTK, CURSL: sum([item.CURSL, soldSince(call).get(code)]) }] };
  },

  'P_viewLot.php': call => batchAnswer(call.company.batches, call),
  'viewLot.php': call =>
    batchAnswer(
      call.company.batches.filter(({ ICODE }) => ICODE === call.text('code')),
      call,
    ),
  'saveLot.php': changes(call => {
    const { lotno, remark, icode, expdt } = call.json<Record<string, unknown>>('data') ?? {};
    const { batches, items } = call.company;
    const item = items.find(({ CODE }) => CODE === icode);
    const LOTNO = word(lotno).trim();
    const earlier = call.earlier(batches, 'SNO');
    if (!item || !LOTNO) return { STATUS: 'error', MESSAGE: 'Enter the batch number.' };
    if (batches.some(batch => batch !== earlier && batch.ICODE === item.CODE && batch.LOTNO === LOTNO)) {
      return { STATUS: 'error', MESSAGE: `Batch ${LOTNO} exists already.` };
    }
    const written = { LOTNO, REM: word(remark), EXPIRYDT: word(expdt), ICODE: item.CODE, NAME: item.NAME };
    const next = () => String(Math.max(0, ...batches.map(batch => Number(batch.SNO))) + 1);
    call.once<BatchRow>(batches, 'SNO', () => ({ SNO: next() }), written);
    return { STATUS: 'success', MESSAGE: 'Saved' };
  }),

  'P_pos_v2app.php': changes(call => {
    const [bill] = call.json<PosBill[]>('data') ?? [];
    if (bill && lacksBalance(call, bill)) return [{ STATUS: 'error', MESSAGE: 'The cash card has too little left.' }];
    const unfit = bill && overdrawn(bill);
    if (unfit) return [{ STATUS: 'error', MESSAGE: `Amount cannot be null for ${unfit}` }];
    const INDBL = bill && saveBill(call, bill);
    if (!INDBL) return [{ STATUS: 'error', MESSAGE: noItems }];
    return [{ STATUS: 'saved successfully!!!', INDBL }];
  }),

  'pos_offline_retail.php': changes(call => ({
    status: 'success',
    response: each<PosQueueEntry>(call, entry => {
      const saved = entry.data.every(bill => saveBill(call, bill));
      const answer = outcome(saved ? undefined : noItems);
      return { ...entry, ...answer, data: entry.data.map(bill => ({ ...bill, STATUS: answer.STATUS })) };
    }),
  })),

  // The request has the rates of the user's last bill, so they go into the price list that the counter used for it.
  'updaterate_rem.php': changes(({ company, user, rights, json }) => {
    if (rights['mod_rate'] !== 'Y') return { STATUS: 'error', MESSAGE: 'You may not change rates.' };
    const bill = company.bills.findLast(({ USR }) => USR === user.USR) as PosBill | undefined;
    const department = company.counter.DEPART?.find(({ CODE }) => CODE === bill?.deptcode);
    // The kind of counter, the delivery service, or what a retail department does with stock that isn't sold.
    const label = word(bill?.b_data?.[0]?.['arno']);
    const isRetail = ['RETAIL POS', 'CONSUMPTION', 'PURCHASE'].includes(label);
    const list = rateColumn(isRetail, department?.FLD3 ?? '', label);
    for (const { icode, rate, szqty2, regrem } of json<NonNullable<PosBill['i_data']>>('items') ?? []) {
      const item = company.items.find(({ CODE }) => CODE === icode);
      // Only typed values are sent, since the others may have changed after the counter downloaded them.
      const price = word(szqty2) || word(rate);
      if (item) Object.assign(item, price && { [list]: price }, regrem != null && { REMARK: word(regrem) });
    }
    return { STATUS: 'SUCCESS' };
  }),
};
