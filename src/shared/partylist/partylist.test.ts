import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { IonModalToken, provideIonicAngular } from '@ionic/angular';
import { of, throwError } from 'rxjs';
import { localServer } from '../../../tests/local-server';
import { AnyRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../picker/overlays.service';
import { PartylistPage } from './partylist.page';

/** Opens the list as a modal, with the local server behind it. */
async function open(type: string, fields: object = {}, props: object = {}) {
  const { company, interceptor } = localServer('COMPLAINT', 'RAVI');
  const dismiss = vi.fn();
  const panel = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([interceptor])),
      provideIonicAngular(),
      { provide: IonModalToken, useValue: { dismiss } },
      { provide: Overlays, useValue: { panel } },
    ],
  });
  const user = TestBed.inject(UserService);
  const toast = vi.spyOn(user, 'showtoast').mockReturnValue();
  Object.assign(user, { app_type: 'COMPLAINT', gentbl_online_data: company.settings }, fields);

  const fixture = TestBed.createComponent(PartylistPage);
  Object.assign(fixture.componentInstance, { type }, props);
  const page = fixture.nativeElement as HTMLElement;
  const settle = async () => {
    fixture.detectChanges();
    await new Promise(done => setTimeout(done, 15));
    fixture.detectChanges();
  };
  const texts = (selector: string) =>
    [...page.querySelectorAll(selector)].map(({ textContent }) => textContent?.replace(/[\s\u200b]+/g, ' ').trim());
  const press = (text: string) => {
    const found = [...page.querySelectorAll<HTMLElement>('tbody tr, button, label.row')].find(element =>
      (element.getAttribute('aria-label') ?? element.textContent)?.trim().includes(text),
    );
    found?.click();
    return settle();
  };
  const type_ = (selector: string, value: string) => {
    const input = page.querySelector(selector) as HTMLInputElement;
    input.value = value;
    input.dispatchEvent(new Event('input'));
    return settle();
  };
  await settle();
  return { user, company, toast, dismiss, panel, page, press, texts, type: type_, settle };
}

const row = {
  NAME: 'First',
  USR: 'AMIT',
  CODE: '7',
  CTG: 'FOOD',
  CIMGS: 'a.png',
  GRP: 'VIP',
  HEADING: 'Key',
  OTHER: 'x',
};
const value = { name: row, complaint_otp: 'NO', communication_otp: 'YES' };

describe('a picker', () => {
  it.each([
    ['PAYMENTLIST', 'param_list', 'Select Payment', value],
    ['ctg', 'param_list', 'Expense Category', value],
    ['CTG', 'ctg_list', 'Select Category', row],
    ['USERS', 'userlist_m', 'Select User', row],
    ['USERS_SEL', 'userlist_sel', 'Select User', row],
    ['USERLIST', 'complist', 'Select Company', { data: row }],
    ['PGRP', 'param_list', 'Select SMS Group', { GRP: 'VIP', HEADING: 'Key', BHEAD: undefined }],
    ['ITEMLIST', 'param_list', 'Select Item', { NAME: 'First', IMGPATH: undefined, CODE: '7', NAR: undefined }],
    ['CTGLIST', 'param_list', 'Select Category', { CTG: 'FOOD', IMG: 'a.png' }],
    ['BEATPLAN', 'param_list', 'Select Beat Plan', { data: row }],
    ['TASKLIST', 'allItemsList', 'Select Task', { data: row }],
    ['MODIFY PRODUCT', 'allItemsList', 'Select Product', row],
  ])('%s shows the rows of %s and closes with its own result', async (type, field, title, result) => {
    const list = await open(type, { [field]: [row], usrformlabel: 'Select Company' });
    expect(list.texts('h1')).toEqual([title]);
    list.page.querySelector<HTMLElement>('tbody tr')?.click();
    expect(list.dismiss).toHaveBeenCalledExactlyOnceWith(result);
  });

  it('searches the columns that it shows, and lets the arrow keys pick a row', async () => {
    const list = await open('HSN', { hsn_list: [{ HSNTRSNO: '1006' }, { HSNTRSNO: '2009' }, { HSNTRSNO: '2010' }] });
    document.body.append(list.page);
    await list.type('input', '20');
    expect(list.texts('tbody tr td:nth-child(2)')).toEqual(['2009', '2010']);
    for (const key of ['ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter']) {
      const from = document.activeElement?.closest('tr') ?? list.page.querySelector('input');
      from?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
    }
    expect(list.dismiss).toHaveBeenCalledExactlyOnceWith({ HSNTRSNO: '2010' });
    list.page.remove();
  });

  it("shows the device's own lists without letting the user pick from them", async () => {
    const list = await open('OFFLINE ITEMLIST');
    await list.user.storage.set('PRODUCTLIST', [row]);
    TestBed.resetTestingModule();
    const stored = await open('OFFLINE ITEMLIST');
    await stored.press('First');
    expect([stored.texts('tbody tr'), stored.dismiss.mock.calls]).toEqual([['1First'], []]);
    await stored.press('Back');
    expect(stored.dismiss).toHaveBeenCalledExactlyOnceWith(undefined);
  });
});

describe('the users who get a copy', () => {
  const users = (): AnyRow[] => ['RAVI', 'AMIT', 'MEENA'].map(USR => ({ USR }));

  it("start as the task's, and include ticked users that a search hides", async () => {
    const list = await open('TASK_FUSERS', { userlist_m: users(), followers: 'meena,Ravi' });
    expect([list.texts('h1'), list.user.followers]).toEqual([['Select CC Users (RAVI, MEENA)'], []]);
    await list.press('MEENA');
    await list.press('AMIT');
    await list.type('input', 'am');
    await list.press('Done');
    expect(list.dismiss).toHaveBeenCalledExactlyOnceWith([
      { USR: 'RAVI', CHK: true },
      { USR: 'AMIT', CHK: true },
    ]);
  });

  it('stay as they were if the list is closed without "Done"', async () => {
    const userlist_m = users();
    userlist_m[1]['CHK'] = true;
    const list = await open('TASK_FUSERS', { userlist_m });
    await list.press('RAVI');
    await list.press('Back');
    expect(userlist_m.filter(({ CHK }) => CHK)).toEqual([{ USR: 'AMIT', CHK: true }]);
  });

  it('are not taken from the previous task', async () => {
    const list = await open('TASK_FUSERS', { userlist_m: [{ USR: 'AMIT', CHK: true }], followers: '' });
    expect(list.texts('h1')).toEqual(['Select CC Users']);
  });

  it('do not affect the picker of the allocatee', async () => {
    const list = await open('COMPLAINT_USERS', { userlist_m: users(), followers: 'MEENA' });
    await list.press('MEENA');
    expect(list.dismiss).toHaveBeenCalledExactlyOnceWith({ USR: 'MEENA' });
  });
});

it('a filter closes with the ticked names in the order of the ticks', async () => {
  const param_list = [{ NAME: 'Service' }, { NAME: 'Repair' }, { NAME: 'Visit' }];
  const list = await open('CALLLIST_FILTER', { param_list });
  for (const name of ['Visit', 'Repair', 'Service', 'Repair']) await list.press(name);
  await list.press('Filter Data');
  expect(list.dismiss).toHaveBeenCalledExactlyOnceWith({ data: "'Visit','Service'", data1: 'Visit,Service' });
});

it('the call types show how a complaint is closed, and a new type can be added', async () => {
  const param_list = [{ NAME: 'Service' }, { NAME: 'Complaint' }];
  const list = await open('CURRENTCALLLIST', { param_list });
  expect(list.texts('tbody tr')).toEqual(['Service', 'ComplaintYESYES']);
  list.user.hasSettings = true;
  list.company.settings.push({ TYPE: 'CURRENT CALL TYPE', NAME: 'Survey', PRODISC: 'SUR' });
  list.panel.mockResolvedValue({ RESULT: 'SUCCESS', TYPE: 'CURRENT CALL TYPE', NAME: 'Survey', SEQ: 'SUR' });
  await list.press('Add a value');
  const added: unknown = expect.objectContaining({ NAME: 'Survey', PRODISC: 'SUR', BLNO: expect.stringMatching(/\d/) });
  // The value is stored once the server has given it a number.
  await vi.waitFor(async () => expect(await list.user.storage.get('GENTBL_ONLINE')).toContainEqual(added));
  await list.press('Survey');
  expect([list.panel.mock.lastCall?.at(-1), list.dismiss.mock.lastCall]).toEqual([
    { gentbl_type: 'CURRENT CALL TYPE' },
    [{ name: added, complaint_otp: 'YES', communication_otp: 'YES' }],
  ]);
});

describe('the users of the expense console', () => {
  it('come from the server, with a button for all of them', async () => {
    const list = await open('EXPCONSOLE USER');
    expect(list.texts('tbody tr')).toContain('1RAVI');
    await list.press('All');
    expect(list.dismiss).toHaveBeenCalledExactlyOnceWith('ALL');
  });

  it.each([
    ['a refusal, with its message', () => of({ STATUS: 'error', MESSAGE: 'No rights' }), 'No rights', '', 1],
    ['a failure, without calling the list empty', () => throwError(() => new Error()), undefined, 'SERVER', 0],
  ])('stop loading after %s', async (_, answer, toast, banner, empty) => {
    const subadmin = vi.fn(answer);
    const list = await open('EXPCONSOLE USER', { subadmin });
    expect([list.toast.mock.lastCall?.[0], list.user.netstatus]).toEqual([toast, banner]);
    expect(['.skeleton', '.empty'].map(shown => list.page.querySelectorAll(shown).length)).toEqual([0, empty]);
  });
});

describe('the form of an SMS group', () => {
  it('reports a missing field, and saves only once', async () => {
    const list = await open('ADDPGRP');
    await list.press('Save');
    expect(list.toast).toHaveBeenLastCalledWith('GRP is missing');
    await list.type('[name=grp]', 'NEW');
    await list.type('[name=head]', 'New customers');
    await Promise.all([list.press('Save'), list.press('Save')]);
    expect(list.company.settings.filter(({ NAME }) => NAME === 'NEW')).toHaveLength(1);
    expect(list.dismiss).toHaveBeenCalledExactlyOnceWith({ SAVE: 'Y' });
  });

  it('stays open with its fields when the server refuses', async () => {
    const list = await open('ADDPGRP');
    await list.type('[name=grp]', 'VIP');
    await list.type('[name=head]', 'Again');
    await list.press('Save');
    expect([list.toast.mock.lastCall, list.dismiss.mock.calls]).toEqual([['The group VIP is there already.'], []]);
  });
});

it('a new item gets its uploaded picture, even with special characters in its name', async () => {
  const list = await open('UPLOADIMG');
  const post = vi.spyOn(list.user.http, 'post').mockReturnValueOnce(of({ STATUS: 'success' }));
  const choose = async () => {
    const chooser = list.page.querySelector('[type=file]') as HTMLInputElement;
    Object.defineProperty(chooser, 'files', { value: [new File(['x'], 'photo.v2.jpg')], configurable: true });
    chooser.dispatchEvent(new Event('change'));
    await list.settle();
  };
  await choose();
  expect([list.toast.mock.lastCall, post.mock.calls]).toEqual([['Enter Item Name.'], []]);
  await list.type('[name=name]', 'A/C# Filter');
  await choose();
  await list.press('Save');
  expect(post.mock.calls[0][0]).toBe('/tesmar/api/dorvik_upload_image.php');
  expect(list.company.items.at(-1)?.IMGPATH).toMatch(/^\/tesmar\/imgs\/items-162\/AC_[\d-]+\.jpg$/);
  expect(list.dismiss).toHaveBeenCalledExactlyOnceWith({ SAVE: 'Y' });
});
