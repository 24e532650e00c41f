import 'fake-indexeddb/auto';
import { clear, createStore } from 'idb-keyval';

// Test files share their process, and with it the storage.
beforeAll(() => clear(createStore('velmora', 'main')));

// Node 25 has an empty storage of its own, which hides the test page's.
declare const jsdom: { window: Window };
Object.defineProperty(globalThis, 'localStorage', { value: jsdom.window.localStorage });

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

// The test page has no tabs beside it: its locks are only queues.
const last = new Map<string, Promise<unknown>>();
Object.defineProperty(navigator, 'locks', {
  configurable: true,
  value: {
    request: (name: string, run: () => Promise<unknown>) => {
      const turn = (last.get(name) ?? Promise.resolve()).then(run);
      last.set(
        name,
        turn.catch(() => undefined),
      );
      return turn;
    },
    query: () => Promise.resolve({ held: [] }),
  },
});
