let isLent = false;

/** Whether this browser refuses to keep anything, without which nobody can work here. */
export const keepsNothing = (): boolean => isLent;

/**
 * A browser that may keep nothing, as some messengers' own, still shows what a link leads to. The page remembers for itself
 * what it would look up there, and so it does on a device without room.
 */
export function lendStorage(): void {
  let own: Storage | undefined;
  try {
    own = window.localStorage;
    // The first entry of each start tells whether there is room.
    return own.setItem('loadtime', 'YES');
  } catch {
    isLent = !own;
  }
  const held = new Map<string, string>();
  const lend = (name: string, value: unknown): unknown => Object.defineProperty(window, name, { value });
  lend('localStorage', {
    getItem: (key: string) => held.get(key) ?? own?.getItem(key) ?? null,
    setItem: (key: string, text: string) => void held.set(key, text),
  });
  try {
    new BroadcastChannel('').close();
  } catch {
    // Firefox refuses the way to other tabs, too. Only who is logged in says anything there.
    lend('BroadcastChannel', EventTarget);
  }
}
