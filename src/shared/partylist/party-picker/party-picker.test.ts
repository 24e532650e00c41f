import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { of, throwError } from 'rxjs';
import { demoParties } from '../../../../server/demo/parties';
import { PartyRow } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { PartyPickerComponent } from './party-picker.component';

const parties = (): PartyRow[] => demoParties('161', [{ USR: 'RAVI' } as never]);

async function open(fields: object = {}, inputs: object = {}, stored: PartyRow[] | null = parties()) {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideIonicAngular()] });
  const user = TestBed.inject(UserService);
  await user.storage.clear();
  if (stored) await user.storage.set('PARTYLIST', stored);
  Object.assign(user, { app_type: 'TASK', live_offline: 'LIVE' }, fields);
  const queues = Object.entries(fields).filter(([key]) => /^party(Form|MOD)Data$/.test(key));
  for (const [key, entries] of queues) await user.storage.set(key, entries);
  const toast = vi.spyOn(user, 'showtoast').mockReturnValue();
  const fixture = TestBed.createComponent(PartyPickerComponent);
  for (const [key, value] of Object.entries({ mode: {}, ...inputs })) fixture.componentRef.setInput(key, value);
  const picked = vi.fn();
  fixture.componentInstance.picked.subscribe(picked);
  const page = fixture.nativeElement as HTMLElement;
  const settle = async () => {
    // A busy machine takes long to show a hundred rows.
    await vi.waitFor(() => {
      fixture.detectChanges();
      expect(page.querySelector('.skeleton')).toBeNull();
    }, 10_000);
  };
  const search = (term: string) => {
    fixture.componentInstance.search(term);
    return settle();
  };
  const press = (name: string) => {
    const buttons = [...page.querySelectorAll('button')];
    buttons.find(button => (button.ariaLabel ?? button.textContent)?.includes(name))?.click();
    return settle();
  };
  const more = () => {
    fixture.componentInstance.more();
    return settle();
  };
  await settle();
  const shown = () => page.querySelectorAll('button.row').length;
  const count = () => page.querySelector('[role=status]')?.textContent;
  return { user, toast, picked, page, settle, search, press, more, shown, count };
}

describe('the party picker', () => {
  it('lists parties and search results a hundred at a time', async () => {
    const list = await open();
    expect([list.shown(), list.count()]).toEqual([100, 'Loaded 100 of 300']);
    await list.more();
    await list.more();
    expect(list.count()).toBe('Loaded 300 of 300');
    await list.search('t');
    expect(list.count()).toBe('Loaded 100 of 300');
  });

  it('outside the task edition lists nothing before three letters or "All"', async () => {
    const list = await open({ app_type: 'MARKETING' });
    expect(list.shown()).toBe(0);
    await list.search('de ');
    expect(list.shown()).toBe(0);
    await list.search('del');
    expect([list.shown(), list.page.querySelector('mark')?.textContent]).toEqual([53, 'del']);
    await list.search('');
    const lit = () => list.page.querySelector('[aria-pressed]')?.ariaPressed;
    expect([lit(), list.shown()]).toEqual(['false', 0]);
    await list.press('All');
    expect([lit(), list.shown()]).toEqual(['true', 100]);
    await list.press('All');
    expect([lit(), list.shown()]).toEqual(['false', 0]);
  });

  it('can list all parties at once, but still searches from three letters on', async () => {
    const list = await open({ app_type: 'MARKETING' }, { popparty: 'Y' });
    await list.search('zz');
    expect(list.shown()).toBe(100);
    await list.search('zzz');
    expect(list.shown()).toBe(0);
  });

  it('lists only parties with a position for a check-in if the company wants that', async () => {
    const gentbl_online_data = [{ TYPE: 'PARTIES WITH LOCATION', NAME: 'Y' }];
    const list = await open({ app_type: 'MARKETING', gentbl_online_data }, { dis_Party: 'CHECKIN' });
    expect([list.count(), list.page.textContent?.includes('Location: 28.')]).toEqual(['Loaded 100 of 257', true]);
    await list.search('none of these');
    expect(list.page.querySelector('.empty')?.textContent).toContain('No party with a location matches.');
  });

  it('finds parties offline that are not uploaded yet', async () => {
    const partyFormData = [{ party: 'New Corner Shop', phone: '98100', station: 'Pune' }];
    const list = await open({ live_offline: 'OFFLINE', partyFormData });
    expect(list.shown()).toBe(0);
    await list.search('corner');
    await list.press('New Corner Shop');
    const { party, type, codei, station } = list.picked.mock.lastCall?.[0] ?? {};
    expect([party, type, codei, station]).toEqual(['New Corner Shop', 'Wholesaler', '', null]);
  });

  it('shows parties with their offline corrections', async () => {
    const partyFormData = [{ party: 'New Corner Shop', add1: 'Old Road 1' }];
    const partyMODData = [
      { party: 'New Corner Shop', add1: 'Hill Road 9' },
      { party: 'Kapoor Hardware', add1: 'Hill Road 3', partycode: '' },
    ];
    const list = await open({ live_offline: 'OFFLINE', partyFormData, partyMODData });
    await list.search('hardware');
    await list.press('Hill Road 3');
    await list.search('corner');
    await list.press('Hill Road 9');
    const added = list.picked.mock.calls.map(([{ party, add }]) => [party, add]);
    expect(added).toEqual([
      ['Kapoor Hardware', 'Hill Road 3'],
      ['New Corner Shop', 'Hill Road 9'],
    ]);
  });

  it('loads the parties if the device has none, and stores them', async () => {
    const callpartyList = vi.fn(() => of({ data: [{ PARTY: 'Only One' }] }));
    const list = await open({ callpartyList }, {}, null);
    expect([list.count(), list.user.party_list]).toEqual(['Loaded 1 of 1', [{ PARTY: 'Only One' }]]);
    expect(await list.user.storage.get('PARTYLIST')).toEqual([{ PARTY: 'Only One' }]);
  });

  it.each([
    ['the subject of each piece of work', [{ PARTY: 'Tower', REMARKS: '12#Walls' }], '.work', 'Walls'],
    ['a message if there is no work', null, '.empty', 'No work is allocated to you.'],
  ])('shows workers %s', async (_, rows, place, text) => {
    const worker = { app_type: 'PROJECT', complaint_allowed: 'N', callpartyList: () => of({ data: [] }) };
    const list = await open(worker, { popparty: 'Y' }, rows);
    expect(list.page.querySelector(place)?.textContent).toBe(text);
  });

  it('finds work by its subject', async () => {
    const rows = [
      { PARTY: 'Tower', REMARKS: '12#Walls' },
      { PARTY: 'Tower', REMARKS: '13#Roof' },
    ];
    const list = await open({ app_type: 'PROJECT', complaint_allowed: 'N' }, {}, rows);
    await list.search('wall');
    expect([list.shown(), list.page.querySelector('.work')?.textContent]).toEqual([1, 'Walls']);
  });

  it('loads the parties again by "All" after a failure', async () => {
    const callpartyList = vi.fn(() => of({ data: [{ PARTY: 'Only One' }] }));
    callpartyList.mockReturnValueOnce(throwError(() => new Error()) as never);
    const list = await open({ callpartyList }, {}, null);
    expect(list.shown()).toBe(0);
    await list.press('All');
    expect(list.shown()).toBe(1);
  });

  it('keeps its list if the server refuses a reload', async () => {
    const callpartyList = () => of([{ errocr: 'error', message: 'Not now' }]);
    const list = await open({ callpartyList });
    await list.press('Reload parties');
    expect([list.shown(), list.toast.mock.lastCall]).toEqual([100, ['Not now']]);
  });

  it.each([
    [{ comdetail_allowed: 'Y', complaint_allowed: 'N' }, 'Leaks'],
    [{ comdetail_allowed: 'Y', complaint_allowed: 'Y' }, undefined],
  ])('with the rights %o closes with the party and its problem: %s', async (rights, cproblem) => {
    const row = { PARTY: 'Delta', PHONE: '1', MOBILE: '2', CPROBLEM: 'Leaks', STARDELAER_NM: 'Star' };
    const list = await open(rights, {}, [{ PARTY: ' start of day' }, row]);
    await list.press('start of day');
    await list.press('Delta');
    const picked = list.picked.mock.calls.map(([party]) => party);
    expect(picked).toEqual([
      expect.objectContaining({ name: 'Delta', mobile: '2', usr: '', otp: '', existing: 'ALL' }),
    ]);
    expect([picked[0].cproblem, picked[0].superdealer_nm, list.user.party]).toEqual([cproblem, 'Star', 'Delta']);
  });
});
