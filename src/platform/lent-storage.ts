let isLent = false;

/** Whether the browser blocks all storage, without which nobody can log in and work. */
export const keepsNothing = (): boolean => isLent;

/**
 * Replaces `localStorage` with one in memory if the browser blocks it, as the browsers within some messengers do, or if
 * it is full. Pages that need no login, such as those behind shared links, then still open.
 */
export function lendStorage(): void {
  let own: Storage | undefined;
  try {
    own = window.localStorage;
    // Throws where the storage is blocked or full. It has to be a new entry, since writing the same value again needs no
    // space.
    own.setItem('room', '-'.repeat(1000));
    own.removeItem('room');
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
    // Firefox then blocks BroadcastChannel, too. The stand-in can't post, but the app posts only after a login.
    lend('BroadcastChannel', EventTarget);
  }
}
