import { provideHttpClient } from '@angular/common/http';
import { Injector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { NEVER, of, Subject, take, throwError } from 'rxjs';
import { ThisTab } from '../../platform/this-tab';
import { inTurn } from '../../session/queues';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { LeftForms } from '../../shared/form/left-forms.service';
import { Campaign } from './campaign';
import { documentParts } from './document-parts';

// The second number was saved with its country code. The third party has the first one's number.
const parties = ['9811000001', '919811000002', '98110 00001 / 98110 00003', 'NA'].map((PHONE, i) => ({
  PARTY: `Party ${i + 1}`,
  PHONE,
  PGRP: 'VIP',
}));

/** Starts the app a second time, while the first one is suspended. */
const startAnew = (): Campaign =>
  Injector.create({ providers: [ThisTab, LeftForms, Campaign], parent: TestBed.inject(Injector) }).get(Campaign);

function newCampaign() {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), { provide: NavController, useValue: {} }] });
  const user = TestBed.inject(UserService);
  const sent: string[] = [];
  Object.assign(user, { varUsr: 'RAVI', showtoast: vi.fn() });
  user.callMktWhtsapp = ({ whatsapp_nos }) => {
    sent.push(whatsapp_nos);
    return of({ STATUS: 'SUCCESS' });
  };
  Object.assign(user, {
    alertCtrl: {
      create: () => ({ present: () => undefined, onDidDismiss: () => Promise.resolve({ role: 'yes' }) }),
    },
  });
  const campaign = TestBed.inject(Campaign);
  campaign.showGroup({ GRP: 'VIP', HEADING: 'Key customers' }, parties);
  Object.assign(campaign, { itemname: 'Rice', send_path: '/help/imgs/items/501.svg' });
  return { campaign, user, sent };
}

describe('a campaign', () => {
  // The storage uses `setImmediate`, which has to go on: otherwise, a test's last write would only end in a later test.
  beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] }));
  afterEach(() => void vi.useRealTimers());

  it('writes to each number once, two minutes apart', async () => {
    const { campaign, user, sent } = newCampaign();
    campaign.selAll(true);
    void campaign.sendOneByOne();
    await vi.advanceTimersByTimeAsync(119_000);
    expect(sent).toEqual(['919811000001']);
    expect(campaign.rows.map(({ TIMESLOT }) => !!TIMESLOT)).toEqual([true, false, true, false]);
    // The user may untick and tick the whole group again while the messages are being sent.
    for (const chosen of [false, true]) campaign.selAll(chosen);
    await vi.advanceTimersByTimeAsync(2000);
    expect(sent).toEqual(['919811000001', '919811000002']);
    await vi.advanceTimersByTimeAsync(1000);
    expect(user.showtoast).toHaveBeenLastCalledWith('Whats app send successfully');
    expect([campaign.sendbtn, campaign.fnlarr.length]).toEqual([false, 0]);
  });

  it('sends each number with the group in which it was ticked', async () => {
    const { campaign, user } = newCampaign();
    const asked = vi.spyOn(user, 'callMktWhtsapp');
    campaign.selRange('1', '1');
    campaign.showGroup({ GRP: 'DLR', HEADING: 'Dealers', BHEAD: 'Y' }, parties);
    // A user who ticked parties in the wrong group still finds them ticked there.
    campaign.showGroup({ GRP: 'VIP', HEADING: 'Key customers' }, parties);
    expect(campaign.rows.map(({ SNDCHK }) => SNDCHK)).toEqual([true, false, true, false]);
    // This also unticks the first party, which has the same number.
    campaign.createArr(campaign.rows[2], false);
    expect([campaign.fnlarr.length, campaign.rows.some(({ SNDCHK }) => SNDCHK)]).toEqual([0, false]);
    campaign.selRange('1', '1');
    campaign.showGroup({ GRP: 'DLR', HEADING: 'Dealers', BHEAD: 'Y' }, parties);
    void campaign.sendOneByOne();
    await vi.advanceTimersByTimeAsync(1000);
    expect(JSON.parse(String(asked.mock.calls[0][0]['data']))).toMatchObject({ group: 'VIP', chk: 'PHONE' });
  });

  it('stops when its user switches to another company', async () => {
    const { campaign, sent } = newCampaign();
    const storage = TestBed.inject(AppStorage);
    vi.spyOn(storage, 'check').mockResolvedValue();
    storage.owner = 'own/RAVI';
    campaign.selRange('1', '2');
    void campaign.sendOneByOne();
    await vi.advanceTimersByTimeAsync(1000);
    storage.owner = 'other/RAVI';
    // The campaign that is then started for the next company keeps its own pause between the numbers.
    campaign.open();
    campaign.showGroup({ GRP: 'VIP', HEADING: 'Key customers' }, parties);
    Object.assign(campaign, { itemname: 'Oil', send_path: '/help/imgs/items/502.svg' });
    campaign.selAll(true);
    void campaign.sendOneByOne();
    await vi.advanceTimersByTimeAsync(119_500);
    expect([sent.length, campaign.sendbtn]).toEqual([2, true]);
    storage.owner = 'third/RAVI';
    campaign.open();
    storage.owner = 'other/RAVI';
    // Back within the two minutes, the user ticks parties for another message, which the old run must not send.
    campaign.showGroup({ GRP: 'VIP', HEADING: 'Key customers' }, parties);
    Object.assign(campaign, { itemname: 'Oil', send_path: '/help/imgs/items/502.svg' });
    campaign.selAll(true);
    await vi.advanceTimersByTimeAsync(300_000);
    expect(sent).toHaveLength(2);
  });

  it('goes on after a failure, and sends nothing without a number', async () => {
    const { campaign, user, sent } = newCampaign();
    await campaign.sendOneByOne();
    expect(user.showtoast).toHaveBeenLastCalledWith('Select phone numbers');
    const works = user.callMktWhtsapp;
    user.callMktWhtsapp = () => throwError(() => new Error('No network'));
    campaign.selRange('1', '2');
    await campaign.sendOneByOne();
    expect(user.showtoast).toHaveBeenLastCalledWith('Unable to send whatsapp');
    user.callMktWhtsapp = works;
    void campaign.sendOneByOne();
    await vi.advanceTimersByTimeAsync(1000);
    expect(sent).toEqual(['919811000002']);
  });

  it('retries the last number if its message failed', async () => {
    const { campaign, user, sent } = newCampaign();
    const works = user.callMktWhtsapp;
    user.callMktWhtsapp = fields => (fields.whatsapp_nos.endsWith('2') ? throwError(() => new Error()) : works(fields));
    campaign.selRange('1', '2');
    void campaign.sendOneByOne();
    await vi.advanceTimersByTimeAsync(121_000);
    expect([sent.length, campaign.sendbtn, campaign.mayBeLeft]).toEqual([1, false, 'ask']);
    // The user was on another page and comes back to this one.
    campaign.open();
    user.callMktWhtsapp = works;
    void campaign.sendOneByOne();
    await vi.advanceTimersByTimeAsync(1000);
    expect(sent).toEqual(['919811000001', '919811000002']);
  });

  it('neither skips nor repeats a number deselected while its message is sent', async () => {
    const { campaign, user, sent } = newCampaign();
    const works = user.callMktWhtsapp;
    const answer = new Subject<{ STATUS: string }>();
    user.callMktWhtsapp = fields => works(fields) && answer.pipe(take(1));
    const answered = (STATUS: string): Promise<unknown> => {
      answer.next({ STATUS });
      return vi.advanceTimersByTimeAsync(121_000);
    };
    campaign.selRange('1', '1');
    void campaign.sendOneByOne();
    await vi.advanceTimersByTimeAsync(1000);
    campaign.selAll(false);
    await answered('ERROR');
    campaign.selRange('2', '2');
    void campaign.sendOneByOne();
    await vi.advanceTimersByTimeAsync(1000);
    for (const chosen of [false, true]) campaign.selAll(chosen);
    await answered('SUCCESS');
    await answered('SUCCESS');
    expect(sent).toEqual(['919811000001', '919811000002', '919811000001']);
    expect(campaign.sendbtn).toBe(false);
  });

  it('resumes after the last number tried when the app was closed, but not in a second tab', async () => {
    vi.useRealTimers();
    const { campaign, user, sent } = newCampaign();
    const waits = (): Promise<void> => inTurn(async () => undefined);
    // The campaigns of the tests above may still be storing their state.
    await waits();
    await user.storage.remove('PHOTO_TRIPS');
    user.callMktWhtsapp = () => NEVER;
    campaign.selAll(true);
    void campaign.sendOneByOne();
    await vi.waitFor(async () => expect(await user.storage.get('PHOTO_TRIPS')).toHaveLength(1));
    const tab = TestBed.inject(ThisTab).id;
    const open = vi.spyOn(navigator.locks, 'query').mockResolvedValue({ held: [{ name: tab }] });
    const beside = startAnew();
    beside.open();
    await waits();
    expect(beside.fnlarr).toEqual([]);
    open.mockRestore();

    const next = startAnew();
    next.open();
    await vi.waitFor(() => expect(next.fnlarr).toHaveLength(2));
    user.callMktWhtsapp = ({ whatsapp_nos }) => {
      sent.push(whatsapp_nos);
      return of({ STATUS: 'SUCCESS' });
    };
    await next.sendOneByOne();
    expect(sent).toEqual(['919811000002']);
    await waits();
    expect(await user.storage.get('PHOTO_TRIPS')).toEqual([]);
    // The first campaign still waits for its response, and would seem to run in all test files: they share a process.
    campaign.sendbtn = false;
  });
});

it.each([
  ['https://a.example/p1/p2/p3/rice%205.png', 'https://a.example/p1/p2/', 'p3/', 'rice 5.png'],
  ['/tesmar/imgs/items/5.png', `${location.origin}/tesmar/imgs/`, 'items/', '5.png'],
])('splits %s into path and file name', (address, uploadpath, uploadpdf, filenm) =>
  expect(documentParts(address)).toEqual({ uploadpath, uploadpdf, filenm }),
);
