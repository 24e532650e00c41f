import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Component } from '@angular/core';
import { ModalController, NavController, PopoverController } from '@ionic/angular';
import { of } from 'rxjs';
import { modals } from '../../pages';
import { UserService } from '../../session/user/user.service';
import { isOpening } from './opening';
import { Overlays } from './overlays.service';
import { newParty, Pickers } from './pickers.service';

describe('the party picker', () => {
  it.each([
    ['LIVE', undefined, '/newparty'],
    ['OFFLINE', () => true, '/new-party-offline'],
    ['LIVE', () => Promise.resolve(false), undefined],
  ])('in %s mode opens the form for a new party if the page may be left', async (live_offline, mayLeave, page) => {
    const navigate = vi.fn();
    const nav = { navigateRoot: navigate, navigateForward: navigate };
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        { provide: NavController, useValue: nav },
        { provide: Overlays, useValue: { modal: () => Promise.resolve(newParty) } },
      ],
    });
    const user = TestBed.inject(UserService);
    user.live_offline = live_offline;
    expect(await TestBed.inject(Pickers).party({ mayLeave })).toBeUndefined();
    expect(navigate.mock.calls).toEqual(page ? [[page]] : []);
    expect(user.new_task_dismiss).toBe(page ? 'DISMISS' : 'XX');
  });
});

it('a list does not open if the user left its page while it was loading', async () => {
  let arrive = (_: never): void => undefined;
  vi.spyOn(modals, 'partylist').mockReturnValue(new Promise(done => (arrive = done)));
  const create = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      { provide: ModalController, useValue: { create } },
      { provide: PopoverController, useValue: {} },
    ],
  });
  const picked = TestBed.inject(Pickers).value('FOLLOWLIST', []);
  history.pushState(null, '', '/next');
  arrive(Component as never);
  expect(await picked).toBeUndefined();
  expect([create.mock.calls.length, isOpening()]).toEqual([0, false]);
});

it("while a list is opening, taps open no other one, and the app's own dialogs wait", async () => {
  vi.spyOn(modals, 'partylist').mockResolvedValue(Component as never);
  vi.spyOn(modals, 'calendar').mockResolvedValue(Component as never);
  const present: (() => void)[] = [];
  const create = vi.fn(async () => {
    const element = document.createElement('div');
    const shown = () => new Promise<void>(done => present.push(done));
    return Object.assign(element, { present: shown, onDidDismiss: async () => ({ data: { name: 'picked' } }) });
  });
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      { provide: ModalController, useValue: { create } },
      { provide: PopoverController, useValue: {} },
    ],
  });
  const [user, overlays, pickers] = [TestBed.inject(UserService), TestBed.inject(Overlays), TestBed.inject(Pickers)];
  const [actions, types] = [[{ NAME: 'Visit' }], [{ NAME: 'Service' }]];
  const first = pickers.value('FOLLOWLIST', actions);
  const own = overlays.inTurn(() => overlays.modal('calendar'));
  expect(await pickers.value('CURRENTCALLLIST', types)).toBeUndefined();
  await vi.waitFor(() => expect(present).toHaveLength(1));
  expect([user.param_list, isOpening(), create.mock.calls.length]).toEqual([actions, true, 1]);
  present[0]();
  expect(await first).toBe('picked');
  await vi.waitFor(() => expect(present).toHaveLength(2));
  present[1]();
  await own;
  expect([isOpening(), create.mock.calls.length]).toEqual([false, 2]);
});

it.each([
  ['is stored with the company’s settings', true, 1],
  ['isn’t stored as the only setting if the others failed to load', false, 0],
])('a new call type %s', async (_, hasSettings, times) => {
  const panel = () => Promise.resolve({ RESULT: 'SUCCESS', NAME: 'Roof', SEQ: '' });
  TestBed.configureTestingModule({ providers: [provideHttpClient(), { provide: Overlays, useValue: { panel } }] });
  const user = Object.assign(TestBed.inject(UserService), { hasSettings, get_Gentvlvstlist: () => of({}) });
  const set = vi.spyOn(user.storage, 'set').mockResolvedValue();
  const take = vi.fn();
  await TestBed.inject(Pickers).newValue('CURRENT CALL TYPE', new Event('click'), take);
  expect([take.mock.calls.length, set.mock.calls.length]).toEqual([1, times]);
});
