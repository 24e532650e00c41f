import 'fake-indexeddb/auto';
import { clear, createStore } from 'idb-keyval';

// Test files share a process, and therefore the storage.
beforeAll(() => clear(createStore('velmora', 'main')));

// Node 25 has an empty `localStorage` of its own, which hides the one of jsdom.
declare const jsdom: { window: Window };
Object.defineProperty(globalThis, 'localStorage', { value: jsdom.window.localStorage });

// On a busy machine, long lists take many times longer to render.
vi.setConfig({ testTimeout: 30_000 });

// jsdom has no layout. No media query matches, so the tests run as on a phone.
window.matchMedia = query =>
  ({ matches: false, media: query, addEventListener: () => undefined, removeEventListener: () => undefined }) as never;

HTMLElement.prototype.scrollIntoView = () => undefined;

globalThis.IntersectionObserver = class {
  observe = (): void => undefined;
  disconnect = (): void => undefined;
} as never;

// jsdom has no locks. A test has no other tabs, so a queue for each name is enough.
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
