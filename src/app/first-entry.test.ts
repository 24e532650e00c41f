import { Router } from '@angular/router';
import { guardFirstEntry } from './first-entry';

it('marks only one history entry as the first if a question opens during Back', () => {
  vi.stubGlobal('navigation', { currentEntry: { index: 0 }, entries: () => [{ sameDocument: true }] });
  guardFirstEntry({ currentNavigation: () => null } as unknown as Router);
  // Another test may have gone back, and a new entry would only replace the ones ahead.
  history.pushState({ isFirst: true }, '');
  const entries = history.length;
  document.dispatchEvent(new Event('ionAlertWillPresent'));
  expect(history.length).toBe(entries + 1);
  expect(history.state).not.toMatchObject({ isFirst: true });
  vi.unstubAllGlobals();
});
