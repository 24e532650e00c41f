import { HttpHandlerFn, HttpRequest, provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NEVER, throwError } from 'rxjs';
import { localServer } from '../../tests/local-server';
import { businessDate } from '../platform/dates';
import { today } from '../platform/today';
import type { BankRow, PosItem } from '../session/rows/pos';
import { UserService } from '../session/user/user.service';
import { Overlays } from '../shared/picker/overlays.service';
import { Batches } from './batches';
import { Bill } from './bill';
import { applyParty } from './bill-party';
import { Lines } from './lines';
import { Masters } from './masters';
import { Payment } from './payment';
import { Picking } from './picking';
import { Printing } from './printing';
import { SaveBill } from './save-bill';
import { StockCheck } from './stock';

const tick = (time = 20) => new Promise(done => setTimeout(done, time));
const kapoor = { srchTerm: 'Kapoor', gstin: 'G1', state: 'Delhi', add1: 'A', add2: 'B', pm_phno: '98' };
const named = { PARTY: 'HDFC', GSTIN: 'G2', CARDNAME: 'Visa', CARDBANK: 'HDFC', STATE: 'Goa', ADD1: 'C', ADD2: 'D' };

describe('the counter', () => {
  let server: ReturnType<typeof localServer>;
  /** What happens to the requests of a script, instead of a response. */
  let fates: Record<string, 'lost' | 'never'>;

  const meddle = (request: HttpRequest<unknown>, next: HttpHandlerFn) => {
    const fate = fates[request.url.slice(request.url.lastIndexOf('/') + 1)];
    if (fate === 'never') return NEVER;
    const answer = server.interceptor(request, next);
    return fate === 'lost' ? throwError(() => new Error('lost')) : answer;
  };

  function open(own: Partial<UserService> = {}) {
    TestBed.configureTestingModule({
      providers: [
        ...[Batches, Bill, Lines, Masters, Payment, Picking, Printing, SaveBill, StockCheck],
        provideHttpClient(withInterceptors([meddle])),
        { provide: Overlays, useValue: { modal: vi.fn() } },
      ],
    });
    const user = TestBed.inject(UserService);
    const said: string[] = [];
    user.showtoast = text => void said.push(text);
    user.showAlert = async (_, text) => void said.push(text);
    Object.assign(user, { varUsr: 'RAVI', k_calledfrom: 'RETAILPOS', dx_cshcred: 'CASH', cashcardyn: 'Y', ...own });
    user.allItemsList = structuredClone(server.company.items);
    const parts = {
      bill: TestBed.inject(Bill),
      lines: TestBed.inject(Lines),
      masters: TestBed.inject(Masters),
      payment: TestBed.inject(Payment),
      saving: TestBed.inject(SaveBill),
    };
    parts.bill.reset();
    parts.masters.depart_det([structuredClone(server.company.counter)]);
    parts.masters.assign_gentbl(server.company.counterSettings);
    const item = (own: Partial<PosItem> = {}) => ({ ...user.allItemsList[0], ...own });
    return { ...parts, user, said, item };
  }

  beforeEach(() => {
    server = localServer('DORVIK', 'RAVI');
    fates = {};
    localStorage.clear();
  });
  afterEach(() => void vi.useRealTimers());

  it("puts equal items on one line, newest on top, at the department's rate", () => {
    const { bill, lines, masters, item } = open();
    masters.add_rate = 'RATE2';
    for (const CODE of ['1', '2', '1']) lines.passdata(item({ CODE, NAME: `Item ${CODE}`, RATE2: '50' }));
    lines.passdata(item({ CODE: '3', NAME: 'New, without a wholesale price', RATE: '70', RATE2: null }));
    expect(bill.lists.map(({ NAME, QNTY, RATE }) => [NAME, QNTY, RATE])).toEqual([
      ['New, without a wholesale price', '1', ''],
      ['Item 2', '1', '50'],
      ['Item 1', 2, '50'],
    ]);
    // Goods that are sold by weight: the quantity has no binary residue and loses no gram.
    bill.lists[2].QNTY = '1.305';
    lines.del(bill.lists[2]);
    expect(bill.lists[2].QNTY).toBe(0.305);
    for (let i = 0; i < 3; i++) lines.del(bill.lists[0]);
    expect([bill.lists.length, bill.gtotal, lines.disabled_kot]).toEqual([1, '0.00', true]);
    masters.selectedcode = '';
    lines.passdata(item());
    expect(bill.noofitems).toBe(0);
  });

  it('locks Save, but not the lines, while a stock response is pending', async () => {
    const { bill, lines, item, said } = open({ newstock: 'Y' });
    const counted = { CALSTOCK: 'Y', CODE: '505', NAME: 'Flour #2', RATE: '10', CURSTK: '5', CURSL: '2' };
    lines.passdata(item(counted));
    fates['getphysicalstock.php'] = 'never';
    lines.passdata(item({ ...counted, CODE: '506', NAME: 'Pickle' }));
    lines.passdata(item({ CODE: '9', NAME: 'Salt', RATE: '10' }));
    await tick();
    expect([bill.noofitems, bill.totals.itm_tot, lines.disabled_kot]).toEqual([3, 30, true]);
    lines.del(bill.lists[1]);
    expect(lines.disabled_kot).toBe(false);
    delete fates['getphysicalstock.php'];
    const flour = bill.lists[1];
    flour.QNTY = '3';
    lines.amt(flour);
    await tick();
    expect([said, lines.disabled_kot]).toEqual([['Only 3 is available of Flour #2'], false]);
  });

  it('bills an item under its negative code while the tagged stock lasts', async () => {
    const { bill, lines, item } = open({ newstock: 'N' });
    lines.passdata(item({ CALSTOCK: 'Y' }));
    await tick();
    const [line] = bill.lists;
    expect([line.CODE, line.NAME]).toEqual(['-501', `${item().NAME}#`]);
    lines.passdata(item({ CALSTOCK: 'Y' }));
    line.QNTY = '41';
    lines.amt(line);
    await tick();
    expect([bill.noofitems, line.CODE, line.NAME]).toEqual([1, '501', item().NAME]);
  });

  type Steps = (parts: ReturnType<typeof open>) => unknown;
  const add =
    (RATE: string): Steps =>
    ({ lines, item }) =>
      lines.passdata(item({ CODE: RATE, NAME: `At ${RATE}`, RATE, SGST: '0', CGST: '0', VATCREDIT: 'N' }));
  const oneBank: Steps = ({ masters }) => (masters.bank_list = [named as BankRow]);
  const byPanel: Steps = ({ masters }) => (masters.pos_payment = 'Y');
  const plain: Steps = ({ user }) => (user.k_calledfrom = '');
  const card =
    (on: boolean): Steps =>
    ({ payment }) =>
      payment.card_val(on);
  const cash =
    (typed: string): Steps =>
    ({ payment }) =>
      payment.calcash(typed, 'cash');
  const quantity =
    (typed: string): Steps =>
    ({ bill, lines }) => {
      bill.lists[0].QNTY = typed;
      lines.amt(bill.lists[0]);
    };
  const cashCard =
    (number: string): Steps =>
    ({ bill, payment }) => {
      bill.gcash_cardno = number;
      payment.get_cshcrd();
    };
  /** The list of the banks takes long to arrive, and the cashier continues in the meantime. */
  const whileBanksCome =
    (step: Steps): Steps =>
    async parts => {
      parts.masters.bank_list = [named, named] as BankRow[];
      vi.mocked(TestBed.inject(Overlays).modal).mockImplementation(async () => {
        expect(parts.lines.disabled_kot).toBe(true);
        await step(parts);
        return [named];
      });
      await parts.payment.card_val(true);
    };
  const emptied: Steps = ({ bill, lines }) => lines.del(bill.lists[0]);

  it.each<[string, Steps[], object]>([
    [
      'in cash, with change',
      [({ payment }) => payment.calcash('200', 'cash')],
      { gcash: 200, gcard: 0, gbal: 50, bal: '50.00' },
    ],
    [
      'in cash, and without change once 30 are added',
      [({ payment }) => payment.calcash('200', 'cash'), add('30')],
      { gcash: 180, gbal: 0, bal: '0.00', amtrec: '180.00' },
    ],
    [
      'in cash, which stays as typed on a plain counter',
      [plain, ({ payment }) => payment.calcash('150', 'cash'), add('30')],
      { gcash: 150, gcard: 0, gbal: 0, bal: '-30.00', amtrec: 150 },
    ],
    [
      'but not 180 by card',
      [({ payment }) => payment.calcash('180', 'card')],
      { gcash: 0, gcard: 0, gbal: 0, amtrec: 0, bal: '0.00' },
    ],
    [
      'all by card, billed to the bank',
      [oneBank, ({ payment }) => payment.card_val(true)],
      { gcard: 150, gcash: 0, chasis: 'CD', srchTerm: 'HDFC', gstin: 'G2', rm1: 'Visa' },
    ],
    [
      'all by card, also if tapped twice before the banks loaded',
      [whileBanksCome(card(false))],
      { card: true, gcard: 150, gcash: 0, srchTerm: 'HDFC', rm1: 'Visa' },
    ],
    [
      'in cash if typed before the banks loaded, without a bank',
      [whileBanksCome(cash('200'))],
      { card: false, gcard: 0, gcash: 200, gbal: 50, srchTerm: 'CASH', rm1: '' },
    ],
    [
      'in cash after the card was unticked',
      [oneBank, ({ payment }) => payment.card_val(true), ({ payment }) => payment.card_val(false)],
      { gcard: 0, gcash: 150, chasis: 'CA', srchTerm: 'CASH', gstin: '', rm1: '' },
    ],
    [
      'by card, and keeps the customer',
      [oneBank, ({ bill }) => applyParty(bill, kapoor), ({ payment }) => payment.card_val(true)],
      { srchTerm: 'Kapoor', gstin: 'G1', add1: 'A', bankname: 'HDFC' },
    ],
    [
      'partly by card, and an added 30 in cash',
      [oneBank, ({ payment }) => payment.calcash('100', 'card'), card(true), add('30')],
      { gcard: 100, gcash: 80, amtrec: '180.00' },
    ],
    [
      'in cash, and an added 30 by card',
      [plain, oneBank, ({ payment }) => payment.calcash('150', 'cash'), add('30'), card(true)],
      { gcash: 150, gcard: 30, amtrec: '180.00' },
    ],
    [
      'as 50 in cash and the rest by card, including an added 30',
      [oneBank, cash('50'), card(true), add('30')],
      { gcash: 50, gcard: 130, amtrec: '180.00' },
    ],
    [
      'as 50 in cash and the rest by card, also after a new quantity',
      [oneBank, cash('50'), card(true), quantity(''), quantity('2')],
      { card: true, gcash: 50, gcard: 250 },
    ],
    [
      'as 50 in cash and the rest by card, also if the card was unticked meanwhile',
      [cash('50'), card(true), oneBank, card(true), card(false), card(true)],
      { gcash: 50, gcard: 100, bankname: 'HDFC' },
    ],
    [
      'all by card, if ticked, unticked and ticked again',
      [plain, oneBank, card(true), card(false), add('30'), card(true)],
      { gcash: 0, gcard: 180, amtrec: '180.00' },
    ],
    [
      'all by card with a typed amount, including an added 30',
      [plain, oneBank, ({ payment }) => payment.calcash('150', 'card'), card(true), add('30')],
      { gcash: 0, gcard: 180 },
    ],
    [
      'by card, and refunds a return to it',
      [oneBank, card(true), quantity('-1')],
      { gcash: 0, gcard: -150, gbal: 0, bal: '0.00' },
    ],
    [
      'in cash after switching back from card',
      [plain, byPanel, oneBank, card(true), ({ payment }) => payment.cred('CASH')],
      { card: false, gcash: 150, gcard: 0 },
    ],
    [
      'all by card on the payment panel, including an added 30',
      [byPanel, oneBank, card(true), add('30')],
      { gcard: 180, gcash: 0 },
    ],
    [
      'in cash after the card was unticked on the payment panel',
      [byPanel, oneBank, card(true), card(false)],
      { gcard: 0, gcash: 150, srchTerm: 'CASH' },
    ],
    [
      'in cash without a bank after the card amount was emptied',
      [byPanel, oneBank, card(true), ({ payment }) => (payment.calcash('', 'card'), payment.leaveCard())],
      { card: false, gcash: 150, srchTerm: 'CASH', bankname: '' },
    ],
    [
      'on credit, chosen after the items',
      [({ payment }) => payment.cred('CREDIT')],
      { chasis: 'CR', srchTerm: '', amtrec: '150.00', gcash: 0, card: false },
    ],
    [
      'by cash card, found by its phone',
      [cashCard('9811100001')],
      { g_cshcrd_v: 'VALID', gcash_cardno: '5001', gcash_cardamt: 150, gcash: 0, gcard: 0 },
    ],
    [
      'in cash if neither of two cash cards with the typed phone is picked',
      [
        ({ masters }) => (masters.cashcard_list[1].PHNO = '98111 00001'),
        parts => (void cashCard('9811100001')(parts), expect(parts.lines.disabled_kot).toBe(true)),
      ],
      { g_cshcrd_v: 'INVALID', gcash_cardno: '', gcash: 150 },
    ],
    ['by cash card, including an added 30', [cashCard('5001'), add('30')], { gcash_cardamt: 180, gcash: 0 }],
    [
      'in cash after an unknown cash card was entered',
      [cashCard('5001'), cashCard('77')],
      { g_cshcrd_v: 'INVALID', gcash_cardcode: '', gcash_cardamt: 0, gcash: 150 },
    ],
    [
      'in cash after the cash card amount was emptied',
      [cashCard('5001'), ({ payment }) => payment.cashCardAmount('')],
      { gcash_cardamt: 0, gcash: 150 },
    ],
    [
      'by cash card, and 30 from the next customer in cash',
      [cashCard('5001'), emptied, add('30')],
      { gcash_cardno: '', gcash_cardcode: '', gcash_cardamt: 0, gcash: 30 },
    ],
    [
      'by card, and 30 from the next customer in cash',
      [byPanel, oneBank, card(true), emptied, add('30')],
      { card: false, gcard: 0, gcash: 30, srchTerm: 'CASH', bankname: '' },
    ],
    [
      'in cash with change, and 30 from the next customer without',
      [cash('200'), emptied, add('30')],
      { gcash: 30, gbal: 0, typedCash: 0 },
    ],
    ['if a return is typed at a counter that accepts none', [plain, quantity('-1')], { gtotal: '150.00' }],
    ['in cash if a cash card is too low', [cashCard('5002')], { g_cshcrd_v: 'BAL LOW', gcash_cardamt: 0, gcash: 150 }],
  ])('takes 150 %s', async (_, steps, paid) => {
    const parts = open();
    for (const step of [add('150'), ...steps]) await step(parts);
    expect(parts.bill).toMatchObject(paid);
  });

  it.each<[string, Steps[], string]>([
    ['a credit bill without a party', [({ payment }) => payment.cred('CREDIT')], 'Select Party'],
    [
      'a line without a quantity',
      [({ bill, lines }) => ((bill.lists[0].QNTY = ''), lines.amt(bill.lists[0]))],
      'Enter Quantity for At 150',
    ],
    ['the lower of two faulty lines', [add('0'), ({ bill }) => (bill.lists[1].HSNTRSNO = null)], 'HSN cannot be null'],
    ['too little cash', [({ bill }) => (bill.gcash = 100)], 'Enter Cash'],
    ['cash for an earlier total', [plain, ({ payment }) => payment.calcash('150', 'cash'), add('30')], 'Enter Cash'],
    [
      'an item without a price',
      [({ lines, item }) => lines.passdata(item({ NAME: 'New', RATE: null }))],
      'Enter Rate for New',
    ],
    [
      'a card amount without a card',
      [({ payment }) => payment.calcash('100', 'cash')],
      'You are required to select card.',
    ],
    [
      'a cash card that pays only a part',
      [cashCard('5001'), ({ payment }) => payment.cashCardAmount('100')],
      'Cash Card Amount should be equal to Bill Amount.',
    ],
    [
      'a discount without a customer, if one is required',
      [({ masters }) => (masters.cust_chk = 'Y'), ({ lines, bill }) => lines.get_discount(bill.lists[0], '10')],
      'Select Customer',
    ],
    [
      'a rate below the discount of its line',
      [
        ({ user }) => (user.rate_editable = 'Y'),
        ({ lines, item }) => lines.passdata(item({ NAME: 'Oil', RATE: '118', VATCREDIT: 'Y' })),
        ({ lines, bill }) => lines.get_discamt(bill.lists[0], '100'),
        ({ lines, bill }) => lines.get_rate(bill.lists[0], '50'),
      ],
      'Amount cannot be null for Oil',
    ],
    [
      'a date before the last bill',
      [({ masters }) => Object.assign(masters, { chk3: 'Y', mxdt: '01-JAN-2099' })],
      'Bill date cannot be less than maximum bill date',
    ],
    [
      'more than the stock, if that is forbidden',
      [
        ({ user }) => (user.newstock = 'Y'),
        ({ masters }) => (masters.stockchk = 'NOSAVE'),
        ({ bill }) => Object.assign(bill.lists[0], { CURSTK: '3', CURSL: '2' }),
      ],
      'Only 1 is available of At 150',
    ],
  ])('refuses %s, and leaves Save enabled', async (_, steps, message) => {
    const parts = open();
    for (const step of [add('150'), ...steps]) await step(parts);
    const next = vi.fn();
    await parts.saving.save(next);
    await tick(60);
    expect([parts.said.at(-1), parts.lines.disabled_kot]).toEqual([message, false]);
    expect(server.asked).not.toContain('P_pos_v2app.php');
    expect(next).not.toHaveBeenCalled();
  });

  it('accepts a card amount without a named card on the payment panel', async () => {
    const parts = open();
    for (const step of [add('150'), byPanel]) step(parts);
    parts.payment.calcash('100', 'cash');
    await parts.saving.save(vi.fn());
    expect(server.company.bills).toMatchObject([{ deptcode: 'POS1', b_data: [{ payc: 100, enpayc: 50 }] }]);
  });

  it.each([
    ['the ended day if the department wants that', 'Y', businessDate],
    ['the new day otherwise', 'N', today],
  ])('after midnight, bills to %s', async (_, chk3, date) => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date().setHours(1) });
    const parts = open();
    parts.masters.chk3 = chk3;
    add('150')(parts);
    await parts.saving.save(vi.fn());
    expect(server.company.bills).toMatchObject([{ dt: date() }]);
  });

  it('saves only typed rates and remarks to the item list', async () => {
    const parts = open({ mod_rate: 'Y' });
    const { company } = server;
    company.login['mod_rate'] = 'Y';
    const [plain, priced, noted] = parts.user.allItemsList;
    for (const item of [plain, priced, noted]) parts.lines.passdata(item);
    const lineOf = ({ NAME }: PosItem) => parts.bill.lists.find(line => line.NAME === NAME) ?? parts.bill.lists[0];
    parts.lines.get_rate(lineOf(priced), '45');
    parts.lines.get_remark(lineOf(noted), 'Fragile');
    // The empty line for the next product must not move a typed rate to another one.
    parts.lines.pushrow();
    // A colleague has changed all three prices in the meantime.
    for (const item of company.items) item.RATE = '99';
    await parts.saving.save(vi.fn());
    await tick(60);
    const stored = company.items.slice(0, 3).map(({ RATE, REMARK }) => [RATE, REMARK ?? '']);
    expect(stored).toEqual([
      ['99', ''],
      ['45', ''],
      ['99', 'Fragile'],
    ]);
  });

  it('stores a bill once, as last sent, after its response was lost', async () => {
    const parts = open();
    add('150')(parts);
    const next = vi.fn(() => parts.bill.reset());
    fates['P_pos_v2app.php'] = 'lost';
    // The server books the bill, although its response gets lost.
    await parts.saving.save(next);
    expect(parts.said).toEqual(['Some error occurred in service']);
    delete fates['P_pos_v2app.php'];
    add('30')(parts);
    await parts.saving.save(next);
    expect(server.company.bills.map(({ BLNO, b_data }) => [BLNO, (b_data as { grand: string }[])[0].grand])).toEqual([
      ['1', '180.00'],
    ]);
    add('150')(parts);
    expect(parts.lines.disabled_kot).toBe(true);
  });

  it('starts a new bill if one with a lost response is emptied line by line', async () => {
    const parts = open();
    add('150')(parts);
    fates['P_pos_v2app.php'] = 'lost';
    await parts.saving.save(vi.fn());
    delete fates['P_pos_v2app.php'];
    parts.lines.get_discall('10');
    parts.lines.del(parts.bill.lists[0]);
    add('30')(parts);
    await parts.saving.save(vi.fn());
    const sums = server.company.bills.map(({ b_data }) => (b_data as { grand: string }[])[0].grand);
    expect(sums).toEqual(['150.00', '30.00']);
  });

  it('stores a batch once after its response was lost', async () => {
    const { said, lines, bill, item } = open();
    lines.passdata(item());
    const batches = TestBed.inject(Batches);
    const held = server.company.batches.length;
    const line = Object.assign(bill.lists[0], { batchno: 'L-1', lotexpirydt: '30062035' });
    fates['saveLot.php'] = 'lost';
    await batches.savebatch(line);
    delete fates['saveLot.php'];
    line.lotexpirydt = '31122036';
    await batches.savebatch(line);
    expect(said).toEqual(['Some error occurred in service', 'Save Successfully']);
    expect(server.company.batches.slice(held)).toMatchObject([{ LOTNO: 'L-1', EXPIRYDT: '31122036' }]);
  });

  it('keeps two bills of the same millisecond apart, and rounds their amounts', async () => {
    const parts = open();
    parts.user.storage.count = () => Promise.resolve(7);
    for (const VATCREDIT of ['Y', 'N']) {
      parts.lines.passdata(parts.item({ RATE: '99.9', VATCREDIT }));
      parts.bill.lists[0].QNTY = 3;
      parts.lines.get_discount(parts.bill.lists[0], '10');
      await parts.saving.save(vi.fn());
      parts.bill.reset();
    }
    const taxes = { cgstrs: '6.42', sgstrs: '6.42', igstrs: '0.00' };
    const bill = { SNO_LOCAL: 7, i_data: [{ amta: 269.73, itmdscrs: '29.97' }], b_data: [taxes] };
    expect(server.company.bills).toMatchObject([bill, { SNO_LOCAL: 7, i_data: [{ amt: 299.7, itmdscrs: '29.97' }] }]);
  });

  it.each<[string, Partial<UserService>, string]>([
    [
      'prints',
      { print_allowed: 'Y', thermal_print: 'Y', print_with_oci: 'N', print_service: 'print.php' },
      'Printed Successfully.',
    ],
    [
      'has no printer',
      { print_allowed: 'Y', thermal_print: 'Y', print_with_oci: 'N', printto: 'NOT DEFINED' },
      'Printer not defined',
    ],
    ['doesn’t print', { print_allowed: 'N' }, 'Saved Successfully'],
    [
      'packs and prints',
      { TYPE: 'PKG', print_allowed: 'Y', thermal_print: 'Y', print_with_oci: 'N', print_service: 'print.php' },
      'Printed Successfully.',
    ],
  ])('starts the next bill only once if it %s', async (_, own, message) => {
    localStorage.setItem('a_ERP_PRINT_IP', '/tesmar/api/pos');
    const parts = open(own);
    parts.bill.type = own.TYPE ?? '';
    add('150')(parts);
    const next = vi.fn(() => {
      parts.bill.reset();
      add('30')(parts);
    });
    await parts.saving.save(next);
    await tick(1700);
    expect(next).toHaveBeenCalledTimes(1);
    expect([parts.said.at(-1), parts.bill.gtotal]).toEqual([message, '30.00']);
  });

  it('queues a bill once without a network', async () => {
    const parts = open({ live_offline: 'OFFLINE', calledfrom: 'BEATVISIT', beat_sno: '7', partynm: 'Kapoor' });
    const { storage } = parts.user;
    await storage.set('BEATVISIT', [{ SNO: '7', PARTYNM: 'Kapoor' }, { SNO: '8', PARTYNM: 'Kapoor' }, { SNO: '9' }]);
    add('150')(parts);
    const next = vi.fn();
    for (let i = 0; i < 2; i++) await parts.saving.save(next);
    const queue = await storage.get<{ data: object[] }[]>('vts_kotretail');
    expect(queue).toMatchObject([
      { type: 'X', pymt: 'N', listlen: 1, sno: 1, data: [{ beat_sno: '7', party: 'CASH' }] },
    ]);
    const beats = await storage.get<{ ORDER_DT?: string; PM_CNT?: number }[]>('BEATVISIT');
    expect(beats?.map(({ ORDER_DT, PM_CNT }) => [!!ORDER_DT, PM_CNT])).toEqual([
      [true, 1],
      [false, 1],
      [false, undefined],
    ]);
    expect(parts.said).toContain('Saved Successfully.');
  });
});
