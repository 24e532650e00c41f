import { TestBed } from '@angular/core/testing';
import { onNewDay, today } from './today';

const wakeOn = (day: string): void => {
  vi.setSystemTime(`${day}T08:00`);
  document.dispatchEvent(new Event('visibilitychange'));
};

it('an open page hears of each new day, once, until it ends', () => {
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
  vi.useRealTimers();
  // Other test files read the same clock.
  document.dispatchEvent(new Event('visibilitychange'));
});
