/**
 * Whether the typed password, in any letter case, has this SHA-256. An empty one, of a setting that isn't set, never
 * matches.
 */
export async function isHashed(typed: string, sha256: string): Promise<boolean> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(typed.toUpperCase()));
  const hex = Array.from(new Uint8Array(digest), byte => byte.toString(16).padStart(2, '0')).join('');
  return sha256 !== '' && hex === sha256.toLowerCase();
}
