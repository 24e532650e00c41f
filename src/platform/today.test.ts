import { TestBed } from '@angular/core/testing';
import { businessDay, onNewDay, today } from './today';

const wakeOn = (day: string, time = '08:00'): void => {
  vi.setSystemTime(`${day}T${time}`);
  document.dispatchEvent(new Event('visibilitychange'));
};

afterEach(() => {
  vi.useRealTimers();
  // Sets `today` back to the real date, which other test files read, too.
  document.dispatchEvent(new Event('visibilitychange'));
});

it('notifies a page once of each new day, until it closes', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  wakeOn('2026-01-05');
  const days: string[] = [];
  TestBed.runInInjectionContext(() => onNewDay(() => days.push(today())));
  wakeOn('2026-01-05');
  wakeOn('2026-01-06');
  wakeOn('2026-01-06');
  expect(days).toEqual(['06-JAN-2026']);
  TestBed.resetTestingModule();
  wakeOn('2026-01-07');
  expect([today(), days.length]).toEqual(['07-JAN-2026', 1]);
});

it('starts the business day at six in the morning', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const days = ['00:01', '05:59', '06:01'].map(time => {
    wakeOn('2026-01-06', time);
    return [today(), businessDay()].map(day => day.slice(0, 2)).join(' ');
  });
  expect(days).toEqual(['06 05', '06 05', '06 06']);
});
