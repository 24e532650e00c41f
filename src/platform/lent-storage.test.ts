import { keepsNothing, lendStorage } from './lent-storage';

it('replaces a full storage, even if it still accepts the values that it has', () => {
  const stored = new Map([['loadtime', 'YES']]);
  const full = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => {
      if (text.length > (stored.get(key) ?? '').length) throw new DOMException('full', 'QuotaExceededError');
    },
  };
  vi.stubGlobal('localStorage', full);
  lendStorage();
  localStorage.setItem('dorvik_reload', 'YES');
  expect(['loadtime', 'dorvik_reload'].map(key => localStorage.getItem(key))).toEqual(['YES', 'YES']);
  expect(keepsNothing()).toBe(false);
  vi.unstubAllGlobals();
});
