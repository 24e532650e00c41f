/**
 * A browser that may keep nothing, as some messengers' own, still shows what a link leads to. The page remembers for itself
 * what it would look up there.
 */
export function lendStorage(): void {
  try {
    if (window.localStorage) return;
  } catch {
    // So it says that it keeps nothing.
  }
  const held = new Map<string, string>();
  const value = {
    getItem: (key: string) => held.get(key) ?? null,
    setItem: (key: string, text: string) => void held.set(key, text),
  };
  Object.defineProperty(window, 'localStorage', { value });
}
