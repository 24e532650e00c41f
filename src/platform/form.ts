export type Fields = Record<string, unknown>;

/** `&key=value` pairs in the given order, each value encoded once. A missing value is sent as the text "undefined". */
export function pairs(fields: Fields): string {
  return Object.entries(fields)
    .map(([key, value]) => `&${key}=${encodeURIComponent(String(value))}`)
    .join('');
}

/** Like `pairs`, but sends null and undefined as empty values. New pages use this one. */
export const filled = (fields: Fields): string =>
  pairs(Object.fromEntries(Object.entries(fields).map(([key, value]) => [key, value ?? ''])));

/** A pair that makes each request's body unique, so that no proxy answers it from a cache. */
export const stamp = (): string => `&${Date.now()}`;

/** Base64 of a text's UTF-8 bytes. */
export const base64 = (text: string): string =>
  btoa(Array.from(new TextEncoder().encode(text), byte => String.fromCharCode(byte)).join(''));
