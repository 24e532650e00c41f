import 'fake-indexeddb/auto';

// The test page has no layout: it counts as a phone.
window.matchMedia = query =>
  ({ matches: false, media: query, addEventListener: () => undefined, removeEventListener: () => undefined }) as never;

globalThis.IntersectionObserver = class {
  observe = (): void => undefined;
  disconnect = (): void => undefined;
} as never;
