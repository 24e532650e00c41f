import { createStore, get, update } from 'idb-keyval';

/** An encrypted value. The browser lets the app use the key, but never read it out. The key is kept across logouts. */
export interface Sealed {
  sealed: ArrayBuffer;
  iv: Uint8Array<ArrayBuffer>;
}

const keys = createStore('velmora-keys', 'keys');
let key: Promise<CryptoKey> | undefined;

/** Browsers offer encryption only on HTTPS and on localhost. */
export const canSeal = (): boolean => globalThis.crypto?.subtle !== undefined;

async function loadKey(): Promise<CryptoKey> {
  const held = await get<CryptoKey>('storage', keys);
  if (held) return held;
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
  // Two tabs may start at the same time. Both then use the key that was stored first.
  await update<CryptoKey>('storage', stored => stored ?? fresh, keys);
  return (await get<CryptoKey>('storage', keys)) ?? fresh;
}

/** Loads the key once. A failure isn't remembered, since the next try may succeed. */
const storageKey = (): Promise<CryptoKey> =>
  (key ??= loadKey().catch((refusal: unknown) => {
    key = undefined;
    throw refusal;
  }));

export const isSealed = (value: unknown): value is Sealed =>
  typeof value === 'object' && value !== null && 'sealed' in value;

export async function seal(value: unknown): Promise<Sealed> {
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const text = new TextEncoder().encode(JSON.stringify(value));
  return { sealed: await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await storageKey(), text), iv };
}

export async function unseal(value: Sealed): Promise<unknown> {
  const text = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: value.iv }, await storageKey(), value.sealed);
  return JSON.parse(new TextDecoder().decode(text));
}
