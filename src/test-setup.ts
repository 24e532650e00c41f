import 'fake-indexeddb/auto';
import { clear, createStore } from 'idb-keyval';

// Test files share their process, and with it the storage.
beforeAll(() => clear(createStore('velmora', 'main')));

// A busy machine draws long lists many times slower.
vi.setConfig({ testTimeout: 30_000 });

// The test page has no layout: it counts as a phone.
window.matchMedia = query =>
  ({ matches: false, media: query, addEventListener: () => undefined, removeEventListener: () => undefined }) as never;

HTMLElement.prototype.scrollIntoView = () => undefined;

globalThis.IntersectionObserver = class {
  observe = (): void => undefined;
  disconnect = (): void => undefined;
} as never;

// The test page has no tabs beside it: its locks are only a queue.
let last: Promise<unknown> = Promise.resolve();
Object.defineProperty(navigator, 'locks', {
  configurable: true,
  value: {
    request: (_: string, run: () => Promise<unknown>) => {
      const turn = last.then(run);
      last = turn.catch(() => undefined);
      return turn;
    },
  },
});
