import { provideHttpClient } from '@angular/common/http';
import { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { Subject } from 'rxjs';
import { GentblGroup, VisitRow } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { Overlays } from '../../picker/overlays.service';
import { Mode } from '../modes';
import { LocationsComponent } from './locations/locations.component';
import { groupsByName } from './settings/settings-groups';
import { SettingsComponent } from './settings/settings.component';
import { TaskCardComponent } from './task-card/task-card.component';

function prepare(state: object): UserService {
  TestBed.resetTestingModule().configureTestingModule({ providers: [provideHttpClient(), provideIonicAngular()] });
  return Object.assign(TestBed.inject(UserService), state);
}

function show<T>(component: Type<T>, inputs: object = {}) {
  const fixture = TestBed.createComponent(component);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  const page = fixture.nativeElement as HTMLElement;
  const settle = async () => {
    fixture.detectChanges();
    await new Promise(done => setTimeout(done));
    fixture.detectChanges();
  };
  return { page, settle, text: () => page.textContent?.replace(/\s+/g, ' ').trim() ?? '' };
}

describe('the task card', () => {
  const task: VisitRow = {
    USR: 'MEENA',
    ALLOCATE_TO: 'AMIT',
    REMARKS: 'Fix pump',
    FOLLOWDT: '05-MAR-2026',
    RATING: '4',
  };

  it.each([
    ['My Pendency', 'Allocated By : MEENA', 'Follow Up'],
    ['My Closures', 'Allocated By : MEENA', 'Ratings'],
    ['My Allocations', 'Allocated To : AMIT', 'Follow Up'],
    ['My Pending Allocations', 'Allocated To : AMIT', 'Follow Up'],
    ['My Closed Allocations', 'Allocated To : AMIT', 'Ratings'],
  ])('in "%s" says "%s" and shows "%s"', async (taskType, by, heading) => {
    prepare({ taskType, param_list: { ...task, INACTIVE_DAYS: '9' } });
    const { text, settle } = show(TaskCardComponent);
    await settle();
    expect(text()).toContain(by);
    expect(text()).toContain(heading);
    expect(text()).toContain('Inactive (9 days)');
    expect(text().includes('Follow Up') && text().includes('Ratings')).toBe(false);
  });
});

describe('the stored settings', () => {
  const groups: GentblGroup[] = [
    { TYPE: 'A', NAME: 'PRODUCT', COUNT: 2, DATA: [{ NAME: '', PRODISC: 'x' }, { NAME: 'Pump' }] },
    { TYPE: 'B', NAME: 'Attendance tagging Requirement', COUNT: 1, DATA: [{ NAME: 'hidden' }] },
  ];

  it.each([
    ['one at a time', false, false],
    ['several at a time', true, true],
  ])('open %s', async (_, several, first) => {
    prepare({});
    const mode: Mode = { several, load: () => Promise.resolve(groups as never) };
    const { page, settle, text } = show(SettingsComponent, { mode });
    await settle();
    const rows = page.querySelectorAll<HTMLElement>('button.row');
    rows[0].click();
    await settle();
    expect(text()).toContain('Prodisc: x1 Name: Pump');
    rows[1].click();
    await settle();
    expect([text().includes('Pump'), text().includes('hidden')]).toEqual([first, false]);
    expect(rows[1].getAttribute('aria-expanded')).toBe('true');
  });

  it('of the point of sale are sorted by name, without the response status', () => {
    const stored = { STATUS: 'success', 'MEMBER TYPE': [{}, {}], KOTREMARK: [], 'DISCOUNT LIMIT': [{}] };
    const names = groupsByName(stored).map(({ NAME, COUNT }) => `${NAME} ${COUNT}`);
    expect(names).toEqual(['DISCOUNT LIMIT 1', 'KOTREMARK 0', 'MEMBER TYPE 2']);
    expect(groupsByName(undefined)).toEqual([]);
  });
});

describe('the WhatsApp locations', () => {
  const rows: VisitRow[] = [
    { PARTY: 'UNKNOWN', USR: 'RAVI', LONGITUDE: 'undefined' },
    { PARTY: 'Orchid', USR: 'AMIT', LONGITUDE: '77.2' },
  ];

  async function open(state: object) {
    const user = prepare(state);
    const answers = [new Subject<unknown>(), new Subject<unknown>()];
    let asked = 0;
    vi.spyOn(user, 'p_service').mockImplementation(() => answers[asked++] as never);
    const shown = show(LocationsComponent);
    await shown.settle();
    const answer = async (place: number, value: unknown) => {
      answers[place].next(value);
      answers[place].complete();
      await shown.settle();
    };
    const fail = (place: number) => {
      answers[place].error(new Error());
      return shown.settle();
    };
    return { ...shown, answer, fail };
  }

  it.each([
    ['core', 'AGENT', true],
    ['core', 'ADMIN', false],
    ['android', 'ADMIN', true],
  ])('on %s, %s may name an unknown party: %s', async (varplatform, agent_dealer, may) => {
    const { page, answer, settle, text } = await open({ varplatform, agent_dealer });
    await answer(0, rows);
    const located = page.querySelectorAll('.pin, [aria-label="Show on the map"]');
    expect([page.querySelectorAll('button.party').length, located.length]).toEqual([+may, 1]);
    if (!may) return;
    vi.spyOn(TestBed.inject(Overlays), 'panel').mockResolvedValue({ PARTY: 'Kapoor', REMARKS: 'At the gate' });
    page.querySelector<HTMLElement>('button.party')?.click();
    await settle();
    const found = ['Kapoor', 'At the gate', 'Orchid', 'UNKNOWN'].filter(word => text().includes(word));
    expect(found).toEqual(['Kapoor', 'At the gate', 'Orchid']);
  });

  it('ignore the late response to an older request', async () => {
    const { page, answer, text } = await open({ varplatform: 'core' });
    page.querySelector<HTMLElement>('[aria-label="Refresh"]')?.click();
    await answer(1, [rows[1]]);
    await answer(0, [rows[0]]);
    expect([text().includes('Orchid'), text().includes('UNKNOWN')]).toEqual([true, false]);
  });

  it('stay when a refresh fails', async () => {
    const { page, answer, fail, text } = await open({ varplatform: 'core' });
    await answer(0, rows);
    page.querySelector<HTMLElement>('[aria-label="Refresh"]')?.click();
    await fail(1);
    expect([text().includes('Orchid'), text().includes('Something went wrong')]).toEqual([true, true]);
  });

  it('do not claim that nothing matches a search if they failed to load', async () => {
    const { page, fail, text } = await open({ varplatform: 'core' });
    const search = page.querySelector('input') as HTMLInputElement;
    search.value = 'Orchid';
    search.dispatchEvent(new Event('input'));
    await fail(0);
    expect([search.value, text().includes('Nothing matches')]).toEqual(['Orchid', false]);
  });
});
