import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { localServer } from '../../../tests/local-server';
import { PartyMaster } from '../../session/party-master';
import { Session } from '../../session/session.service';
import { UserService } from '../../session/user/user.service';
import { PartyPosition } from '../party/party-position';
import { OpenVisits } from '../visit/open-visits.service';
import { MarkDay } from './mark-day';
import { WorkingDay } from './working-day';

it.each([
  ['', ' Start of Day'],
  ['Head Office', undefined],
])('an offline day whose base party "%s" is not listed begins at: %s', async (base_location, party) => {
  TestBed.configureTestingModule({ providers: [MarkDay, PartyPosition, WorkingDay, provideHttpClient()] });
  Object.assign(TestBed.inject(UserService), { live_offline: 'OFFLINE', base_location });
  const begun = await TestBed.inject(MarkDay).base('ATTENDANCE', () => Promise.resolve(undefined));
  expect(begun?.PARTY).toBe(party);
});

it.each([
  ['the company’s base party if the settings had failed to load and the fallback party exists', true, 'Head Office'],
  ['the company’s base party if the settings arrive before the rest of a slow reload', false, 'Head Office'],
  ['no party if the slow reload may still bring the base party', false, 'New Office'],
])('a day begins at %s', async (_, isComplete, name) => {
  const rows = [{ PARTY: ' Start of Day' }, { PARTY: 'Head Office' }];
  const reloaded = new Subject<void>();
  const reload = (): Promise<void> => {
    const settings = [{ TYPE: 'FOLLOWUP ACTION', NAME: 'ATTENDANCE', PRODISC: name }];
    Object.assign(TestBed.inject(UserService), { gentbl_online_data: settings, hasSettings: true });
    if (isComplete) reloaded.next();
    return Promise.resolve();
  };
  const parties = { provide: PartyMaster, useValue: { read: () => Promise.resolve({ rows }) } };
  const session = { provide: Session, useValue: { reloaded, reload } };
  const providers = [MarkDay, PartyPosition, WorkingDay, provideHttpClient(), parties, session];
  TestBed.configureTestingModule({ providers });
  Object.assign(TestBed.inject(UserService), { live_offline: 'LIVE', showtoast: vi.fn() });
  const begun = await TestBed.inject(MarkDay).base('ATTENDANCE', () => Promise.resolve(undefined));
  expect(begun?.PARTY).toBe(rows.find(({ PARTY }) => PARTY === name)?.PARTY);
});

it.each([
  ['New Office', 'the new settings have arrived', true],
  ['Old Office', 'the reload has failed', false],
])(
  'on a slow line that has only brought the parties, the day begins at the %s once %s',
  async (name, _, hasArrived) => {
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    const settings = (PRODISC: string) => [{ TYPE: 'FOLLOWUP ACTION', NAME: 'ATTENDANCE', PRODISC }];
    let rows = [{ PARTY: 'Verma Traders' }];
    let fail = (): void => undefined;
    const running = new Promise<void>(done => (fail = done));
    const reload = (): Promise<void> => {
      rows = [{ PARTY: 'Old Office' }, { PARTY: 'New Office' }];
      return running;
    };
    const parties = { provide: PartyMaster, useValue: { read: () => Promise.resolve({ rows }) } };
    const session = { provide: Session, useValue: { reloaded: new Subject<void>(), reload } };
    const providers = [MarkDay, PartyPosition, WorkingDay, provideHttpClient(), parties, session];
    TestBed.configureTestingModule({ providers });
    const user = TestBed.inject(UserService);
    const known = { gentbl_online_data: settings('Old Office'), hasSettings: true };
    Object.assign(user, { live_offline: 'LIVE', showtoast: vi.fn(), ...known });
    const begin = async () => {
      const begun = TestBed.inject(MarkDay).base('ATTENDANCE');
      await vi.advanceTimersByTimeAsync(10_000);
      return (await begun)?.PARTY;
    };
    // The second tap finds the old settings' party in the list.
    expect([await begin(), await begin()]).toEqual([undefined, undefined]);
    if (hasArrived) user.gentbl_online_data = settings('New Office');
    else fail();
    await vi.advanceTimersByTimeAsync(0);
    expect(await begin()).toBe(name);
    fail();
    vi.useRealTimers();
  },
);

it('a leave that is marked offline keeps its dates, and starts no working day', async () => {
  TestBed.configureTestingModule({ providers: [MarkDay, PartyPosition, WorkingDay, provideHttpClient()] });
  Object.assign(TestBed.inject(UserService), { live_offline: 'OFFLINE', showtoast: vi.fn() });
  const leave = { from: '05-JAN-2026', to: '07-JAN-2026' };
  const party = { PARTY: 'Head Office' };
  await TestBed.inject(MarkDay).save({ action: 'ON LEAVE', party, leave, writer: 'DASHBOARD', again: vi.fn() });
  const entry = (await TestBed.inject(OpenVisits).queued()).at(-1);
  expect(entry).toMatchObject({ FOLLOWACTION: 'ON LEAVE', LEAVE_FROM: leave.from, LEAVE_TO: leave.to });
  expect(TestBed.inject(WorkingDay).begun).toBe(false);
});

it('stores a second day on the same date as a record of its own, even if another page ended the first', async () => {
  const { company, interceptor } = localServer('TASK', 'SUNIL');
  const providers = [MarkDay, PartyPosition, WorkingDay, provideHttpClient(withInterceptors([interceptor]))];
  TestBed.configureTestingModule({ providers });
  Object.assign(TestBed.inject(UserService), { live_offline: 'LIVE', varUsr: 'SUNIL', showtoast: vi.fn() });
  company.visits = [];
  for (let days = 1; days <= 2; days++) {
    const party = { PARTY: 'Head Office' };
    await TestBed.inject(MarkDay).save({ action: 'ATTENDANCE', party, writer: 'DASHBOARD', again: vi.fn() });
    expect(company.visits).toHaveLength(days);
    Object.assign(company.visits[days - 1], { OUTTIME: '18:00:00', CHECKOUTDT: company.visits[days - 1].DTTM });
  }
});
