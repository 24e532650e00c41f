import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController, provideIonicAngular } from '@ionic/angular';
import { of, throwError } from 'rxjs';
import { localServer } from '../../../tests/local-server';
import { pages } from '../../pages';
import { OfflineService } from '../../session/offline/offline.service';
import { UserService } from '../../session/user/user.service';
import { Bill } from '../bill';
import { Lines } from '../lines';
import { Masters } from '../masters';
import { Payment } from '../payment';
import { SaveBill } from '../save-bill';
import { KotPage } from './kot.page';

/** The first page of a run takes long on a busy machine. */
const busy = 10_000;
const tick = () => new Promise(done => setTimeout(done, 50));
const order = {
  TYPE: '',
  k_calledfrom: 'RETAILPOS',
  calledfrom: 'BEATVISIT',
  beat_sno: '3',
  sale_purchase: 'SALE',
};

/** Creates a key event with a fixed time, however busy the machine is. */
function keyAt(time: number, key: string, own: KeyboardEventInit = {}): KeyboardEvent {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, ...own });
  return Object.defineProperty(event, 'timeStamp', { value: time });
}

describe('the counter’s page', () => {
  const { company, interceptor } = localServer('DORVIK', 'RAVI');
  const [party] = company.parties;
  const navigateRoot = vi.fn();

  function open(own: Partial<UserService>) {
    sessionStorage.clear();
    navigateRoot.mockClear();
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(withInterceptors([interceptor])),
        provideIonicAngular(),
        { provide: NavController, useValue: { navigateRoot } },
      ],
    });
    const user = TestBed.inject(UserService);
    Object.assign(user, { app_form: 'RETAILPOS', varUsr: 'RAVI', allItemsList: company.items, ...own });
    const fixture = TestBed.createComponent(KotPage);
    fixture.detectChanges();
    const page = fixture.componentInstance;
    page.ionViewDidEnter();
    const bill = fixture.debugElement.injector.get(Bill);
    const lines = fixture.debugElement.injector.get(Lines);
    const masters = fixture.debugElement.injector.get(Masters);
    return { fixture, user, page, bill, lines, masters };
  }

  beforeEach(() => (pages['beatvisit'] = pages['kot']));
  afterEach(() => void Reflect.deleteProperty(pages, 'beatvisit'));

  it.each([
    ['from the party list', party.PARTY ?? '', { manual_party: 'N', pm_phno: party.PHONE, add2: party.ADD3 ?? '' }],
    ['known only to the beat', 'Nobody & Sons', { manual_party: 'Y' }],
  ])('keeps the party of a beat order (%s) while other pages are open', async (_, partynm, own) => {
    // Another party's visit is still open.
    const visit = { current_party: 'Y', selected_party: [company.parties[1]] };
    const { user, page, bill, lines } = open({ ...order, partynm, ...visit });
    const expected = { srchTerm: partynm, home_del: 'RETAIL POS', ...own };
    await vi.waitFor(() => expect(bill).toMatchObject(expected), busy);
    lines.passdata(company.items[0]);
    page.ionViewDidLeave();
    expect([user.calledfrom, user.beat_sno]).toEqual(['', '']);
    page.ionViewDidEnter();
    expect(user).toMatchObject({ ...order, partynm });
    expect([bill.noofitems, bill.retail]).toEqual([1, true]);
    // A customer whom the cashier has chosen instead stays, too.
    bill.srchTerm = 'Another';
    page.ionViewDidLeave();
    page.ionViewDidEnter();
    await tick();
    expect(bill.srchTerm).toBe('Another');
    page.clear();
    expect(navigateRoot).toHaveBeenCalledExactlyOnceWith('/beatvisit');
    expect([bill.noofitems, bill.srchTerm, user.partynm]).toEqual([0, 'CASH', '']);
  });

  it('keeps an open bill for its cashier while others use the counter', async () => {
    const own = { ...order, calledfrom: '' };
    const { fixture, user, lines } = open(own);
    await tick();
    lines.passdata(company.items[0]);
    fixture.destroy();
    const copied = Object.entries(sessionStorage) as [string, string][];
    for (const [varUsr, items, isSaved] of [
      ['MEENA', 0],
      ['RAVI', 1],
      // A duplicated tab saves the bill. If the tab were only closed, the bill would still be open in the first one.
      ['RAVI', 1, 'saved'],
      ['RAVI', 0],
    ] as const) {
      for (const [name, value] of copied) sessionStorage.setItem(name, value);
      // An analysis page that the cashier opened has left its name here.
      Object.assign(user, own, { varUsr, calledfrom: 'VODASHDET' });
      const next = TestBed.createComponent(KotPage);
      next.componentInstance.ionViewDidEnter();
      const held = next.debugElement.injector.get(Bill);
      expect(held.noofitems).toBe(items);
      if (isSaved) {
        next.componentInstance.ionViewDidLeave();
        await next.debugElement.injector.get(SaveBill).save(vi.fn());
      }
      next.destroy();
    }
  });

  it("keeps the counter's bill apart from a beat order, also if the phone sleeps meanwhile", async () => {
    const own = { ...order, calledfrom: '', beat_sno: '' };
    const { fixture, user, lines } = open(own);
    await tick();
    lines.passdata(company.items[0]);
    fixture.destroy();
    const beat = { ...order, partynm: party.PARTY ?? '' };
    for (const [opened, items] of [
      [beat, 0],
      [own, 1],
    ] as const) {
      Object.assign(user, opened);
      const next = TestBed.createComponent(KotPage);
      next.componentInstance.ionViewDidEnter();
      const bill = next.debugElement.injector.get(Bill);
      expect(bill.noofitems).toBe(items);
      bill.lists = [{ ...bill.lists[0], NAME: 'Ordered' }];
      next.componentInstance.clear();
      document.dispatchEvent(new Event('visibilitychange'));
      next.destroy();
    }
    // A bill that its cashier has cleared isn't stored.
    expect(sessionStorage.length).toBe(0);
  });

  it('deducts queued bills from stock and cash cards without a network', async () => {
    const own = { calledfrom: '', beat_sno: '', live_offline: 'OFFLINE', newstock: 'Y', cashcardyn: 'Y' };
    const { fixture, user, page, bill, lines, masters } = open({ ...order, ...own, dx_cshcred: 'CASH' });
    const said = vi.spyOn(user, 'showtoast').mockReturnValue();
    const saving = fixture.debugElement.injector.get(SaveBill);
    const payment = fixture.debugElement.injector.get(Payment);
    await user.storage.set('vts_kotretail', []);
    await user.storage.set('DEPARTLIST', [{ ...company.counter, STOCKCHK: 'NOSAVE' }]);
    await user.storage.set('POSGENTBLLIST', company.counterSettings);
    page.clear();
    await vi.waitFor(() => expect([masters.stockchk, masters.cashcard_list.length]).toEqual(['NOSAVE', 2]), busy);
    const counted = company.items.find(({ CALSTOCK }) => CALSTOCK === 'Y') ?? {};
    const next = vi.fn();
    const sell = async (quantity: number) => {
      if (!bill.noofitems) lines.passdata({ ...counted, RATE: '100' });
      bill.lists[0].QNTY = quantity;
      lines.amt(bill.lists[0]);
      await tick();
      bill.gcash_cardno = '5001';
      payment.get_cshcrd();
      await saving.save(next);
      return [next.mock.calls.length, bill.gcash_cardbamt];
    };
    expect(await sell(2)).toEqual([1, 4200]);
    // Until the next bill begins, the sales of the saved one must not count against itself.
    page.ionViewDidEnter();
    await tick();
    expect(await sell(2)).toEqual([2, 4200]);
    page.clear();
    await tick();
    expect(await sell(2)).toEqual([2, 3990]);
    expect(said).toHaveBeenLastCalledWith(`Only 1 is available of ${counted.NAME}`);
    // While the bill is open, an upload moves the sales from the queue to the product list.
    vi.spyOn(user, 'k_stk_upd').mockReturnValue(throwError(() => new Error()));
    await user.storage.set('vts_kotretail', []);
    await user.storage.set('PRODUCTLIST', [{ ...counted, CURSL: '4' }]);
    TestBed.inject(OfflineService).uploaded.next('vts_kotretail');
    await tick();
    expect(await sell(2)).toEqual([2, 4200]);
    // Others have sold more than there was in stock. A return must be accepted all the same.
    bill.lists[0].CURSL = '9';
    expect((await sell(-1))[0]).toBe(3);
  });

  it('restores a bill with its prices before the departments load, and locks discounts', async () => {
    const own = { ...order, calledfrom: '' };
    const { fixture, user, lines, masters } = open(own);
    await tick();
    const row = { CODE: 'POS2', CHK3: 'Y', FLD3: 'RATE2', MXDT: '05-JAN-2026', PYMT: 'Y' };
    masters.slt_dept(row);
    lines.passdata(company.items[0]);
    fixture.destroy();
    Object.assign(user, own);
    const next = TestBed.createComponent(KotPage);
    next.componentInstance.ionViewDidEnter();
    const { department, dept_code, mayDiscount } = next.debugElement.injector.get(Masters);
    expect([department, dept_code, mayDiscount]).toEqual([row, undefined, false]);
  });

  it.each(['', 'RECEIPT'])(
    'keeps the department and prices of a restored bill if another department comes first now ("%s")',
    async notrestisurcpt => {
      const own = { ...order, calledfrom: '', notrestisurcpt };
      const { fixture, user, lines, masters } = open(own);
      await vi.waitFor(() => expect(masters.dept_code).toBeDefined(), busy);
      lines.passdata(company.items[0]);
      const { department } = masters;
      fixture.destroy();
      Object.assign(user, own);
      // Others have saved bills in the meantime.
      const MXDT = '06-JAN-2026';
      const DEPART = [...(company.counter.DEPART ?? [])].reverse().map(row => ({ ...row, MXDT }));
      vi.spyOn(user, 'k_departpos').mockReturnValue(of([{ ...company.counter, DEPART }]));
      const next = TestBed.createComponent(KotPage);
      next.componentInstance.ionViewDidEnter();
      const restored = next.debugElement.injector.get(Masters);
      await vi.waitFor(() => expect(restored.dept_code).toEqual(DEPART));
      expect(restored.department).toEqual({ ...department, MXDT });
    },
  );

  it('keeps the department and prices of an open bill if another department comes first in a later response', () => {
    const { masters, lines } = open({ ...order, calledfrom: '' });
    masters.depart_det([company.counter]);
    lines.passdata(company.items[0]);
    const { department } = masters;
    masters.depart_det([{ ...company.counter, DEPART: [...(company.counter.DEPART ?? [])].reverse() }]);
    expect(masters.department).toEqual(department);
  });

  it('bills to the first department if that of a restored bill no longer exists, also after later responses', () => {
    const { masters } = open({ ...order, calledfrom: '' });
    masters.resume({ CODE: 'CLOSED', CHK3: 'Y', FLD3: 'RATE2', MXDT: '05-JAN-2026', PYMT: 'Y' });
    masters.depart_det([company.counter]);
    const { department } = masters;
    masters.depart_det([company.counter]);
    expect([department.CODE, masters.department]).toEqual(['POS1', department]);
  });

  it('fills in the tax number of the visited party without a network', async () => {
    const { user, page, bill } = open({ ...order, calledfrom: '', current_party: 'Y', live_offline: 'OFFLINE' });
    await user.storage.set('PARTYLIST', company.parties);
    await user.storage.set('formData', [{ PARTY: party.PARTY }]);
    page.ionViewDidEnter();
    await vi.waitFor(() => expect(bill).toMatchObject({ srchTerm: party.PARTY, gstin: party.GSTIN }), busy);
  });

  it('has department and prices ready for the next bill at once', async () => {
    const { page, lines, bill } = open({ ...order, calledfrom: '', beat_sno: '' });
    await tick();
    page.clear();
    lines.passdata({ ...company.items[0], RATE: '100' });
    expect([bill.noofitems, bill.gtotal, bill.home_del]).toEqual([1, '105.00', 'RETAIL POS']);
  });

  it('saves a packed order only after the cashier has chosen where it is eaten', async () => {
    const own = { app_form: 'PKG', TYPE: 'PKG', k_calledfrom: '', calledfrom: '', dx_cshcred: 'CASH' };
    // The counter of an earlier test is still in the browser's history.
    history.replaceState(null, '');
    const { fixture, user, lines, masters } = open({ ...order, ...own });
    await vi.waitFor(() => expect(masters.dept_code).toBeDefined(), busy);
    lines.passdata({ ...company.items[0], RATE: '100' });
    const onDidDismiss = vi.fn().mockResolvedValue({ role: 'TAKEOUT' }).mockResolvedValueOnce({ role: 'cancel' });
    const alert = { present: vi.fn(), onDidDismiss } as unknown as HTMLIonAlertElement;
    vi.spyOn(user.alertCtrl, 'create').mockResolvedValue(alert);
    Object.assign(user, { live_offline: 'OFFLINE' });
    await user.storage.set('vts_kotretail', []);
    for (const saved of [[], [{ type: 'POS', data: [{ prfsbi: 'TAKEOUT' }] }]]) {
      fixture.detectChanges();
      (fixture.nativeElement as HTMLElement).querySelector<HTMLElement>('.save')?.click();
      await tick();
      await vi.waitFor(async () => expect(await user.storage.get('vts_kotretail')).toMatchObject(saved), busy);
    }
  });

  it('puts items scanned during a save on the next bill, also after a failed save', async () => {
    const { fixture, page, bill, lines } = open({ ...order, calledfrom: '', beat_sno: '' });
    fixture.autoDetectChanges();
    await tick();
    lines.passdata(company.items[0]);
    let time = 1000;
    const scan = (code: string) => {
      for (const key of [...code, 'Tab']) document.body.dispatchEvent(keyAt(time++, key));
    };
    bill.show_save_load = true;
    scan('A502');
    bill.show_save_load = false;
    scan('A503');
    expect(bill.noofitems).toBe(1);
    page.clear();
    await vi.waitFor(() => expect(bill.lists.map(({ ALTCODE }) => ALTCODE)).toEqual(['A503', 'A502']));
  });

  it('rejects a scan that matches only part of a code', async () => {
    const { fixture, user, bill } = open({ ...order, calledfrom: '' });
    const said = vi.spyOn(user, 'showtoast').mockReturnValue();
    fixture.autoDetectChanges();
    await tick();
    const part = String(company.items[1].SAVICTG).slice(-5);
    [...part, 'Enter'].forEach((key, place) => document.body.dispatchEvent(keyAt(1000 + place, key)));
    expect([bill.noofitems, said.mock.calls]).toEqual([0, [[`${part} is not on the bill.`]]]);
  });

  it('recognizes a scanned code in spite of a pause within it', async () => {
    const { fixture, bill } = open({ ...order, calledfrom: '' });
    fixture.autoDetectChanges();
    await tick();
    const page = fixture.nativeElement as HTMLElement;
    page.querySelector<HTMLElement>('.fast')?.click();
    const search = page.querySelector('app-fast-search input') as HTMLInputElement;
    [...String(company.items[1].SAVICTG), 'Enter'].forEach((key, place) => {
      search.dispatchEvent(keyAt(1000 + place + (place > 5 ? 80 : 0), key));
      if (key !== 'Enter') search.value += key;
    });
    expect(bill.lists.map(({ ALTCODE }) => ALTCODE)).toEqual([company.items[1].ALTCODE]);
  });

  it.each([
    ['PKG', 'PKG', '', 'Retail'],
    ['KOT', '', 'RESTAURANTS', 'RESTAURANT'],
    ['POS', '', '', 'DINE IN'],
  ])('returns from a beat order to the bill type of the form %s', async (app_form, TYPE, k_calledfrom, label) => {
    const { page, user, bill } = open({ ...order, calledfrom: '', app_form });
    await tick();
    page.clear();
    expect([user.TYPE, user.k_calledfrom, bill.home_del]).toEqual([TYPE, k_calledfrom, label]);
  });

  it('ignores a scan into a payment field, and reports the unknown code', async () => {
    const { fixture, user, bill, lines } = open({ ...order, calledfrom: '' });
    const said = vi.spyOn(user, 'showtoast').mockReturnValue();
    fixture.autoDetectChanges();
    await tick();
    lines.passdata(company.items[0]);
    bill.write({ card: true, bankname: 'HDFC', gcash: 22, gcard: 20, cashcard_detail: true });
    await fixture.whenStable();
    let time = 1000;
    for (const place of [0, 1]) {
      bill.cashcard_detail = true;
      fixture.detectChanges();
      const field = (fixture.nativeElement as HTMLElement).querySelectorAll<HTMLInputElement>('app-payment input')[
        place
      ];
      for (const key of ['8', '9', '0', '1', 'Enter']) {
        field.dispatchEvent(keyAt((time += 5), key));
        if (key === 'Enter') continue;
        field.value += key;
        field.dispatchEvent(new Event('input', { bubbles: true }));
      }
      expect(bill).toMatchObject({ card: true, bankname: 'HDFC', gcash: 22, gcard: 20, cashcard_detail: false });
    }
    expect(new Set(said.mock.calls.flat())).toEqual(new Set(['8901 is not on the bill.']));
  });

  it('keeps a typed discount when a scan lands in a discount or quantity', async () => {
    const { fixture, bill, lines } = open({ ...order, calledfrom: '' });
    fixture.autoDetectChanges();
    await tick();
    lines.passdata(company.items[0]);
    const [line] = bill.lists;
    lines.get_discamt(line, '5');
    const amounts = { DISCAMT: '5', AMTAD: line.AMTAD };
    let time = 1000;
    const sheet = 'app-line-sheet [type=number]';
    for (const [boxes, place] of [
      [sheet, 0],
      [sheet, 1],
      [sheet, 2],
      ['app-bill-lines [name^=qnty]', 0],
    ] as const) {
      if (boxes === sheet) lines.onfocus(line, 'detail');
      else lines.outfocus();
      fixture.detectChanges();
      const field = (fixture.nativeElement as HTMLElement).querySelectorAll<HTMLInputElement>(boxes)[place];
      for (const key of ['8', '9', '0', '1', 'Enter']) {
        field.dispatchEvent(keyAt((time += 5), key));
        if (key === 'Enter') continue;
        field.value += key;
        field.dispatchEvent(new Event('input', { bubbles: true }));
      }
      expect([boxes, place, line]).toMatchObject([boxes, place, amounts]);
    }
  });

  it.each([
    ['501', 'the item of that code'],
    ['50', 'a short code'],
  ])('with %s in the fast search, Enter picks %s, not a longer match', async code => {
    const [one, ...others] = company.items.map(item => ({ ...item, CCODE: '', ALTCODE: `50-${item.CODE}-501` }));
    const items = [...others, { ...one, CODE: '77', CCODE: code, NAME: 'This one' }];
    const { fixture, bill } = open({ ...order, calledfrom: '', allItemsList: items });
    fixture.autoDetectChanges();
    await tick();
    const element = fixture.nativeElement as HTMLElement;
    element.querySelector<HTMLElement>('.fast')?.click();
    await fixture.whenStable();
    const field = element.querySelector<HTMLInputElement>('app-fast-search input');
    if (field) field.value = code;
    field?.dispatchEvent(new Event('input'));
    field?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
    expect(bill.lists.map(({ NAME }) => NAME)).toEqual(['This one']);
  });

  it.each<[what: string, gap: number, own: KeyboardEventInit, quantity: string, items: number]>([
    ['adds a scanned item, and keeps the quantity typed before it', 50, {}, '2', 2],
    ['does not take fast typing for a scan', 51, {}, '2A502', 1],
    ['does not take a held key for a scan', 10, { repeat: true }, '2A502', 1],
  ])('%s', async (_, gap, own, quantity, items) => {
    const { fixture, bill, lines } = open({ ...order, calledfrom: '' });
    fixture.autoDetectChanges();
    await tick();
    lines.passdata(company.items[0]);
    bill.cashcard_detail = true;
    await fixture.whenStable();
    const field = document.createElement('input');
    field.value = '2';
    field.addEventListener('change', () => (bill.lists[0].QNTY = field.value));
    (fixture.nativeElement as HTMLElement).append(field);
    let time = 1000;
    for (const key of ['A', '5', '0', '2', 'Enter']) {
      field.dispatchEvent(keyAt((time += gap), key, own));
      if (key !== 'Enter') field.value += key;
    }
    expect([field.value, bill.noofitems, bill.cashcard_detail]).toEqual([quantity, items, items === 1]);
    expect(bill.lists.at(-1)?.QNTY).toBe(items === 2 ? '2' : '1');
  });
});
