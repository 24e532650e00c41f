/** Whether a typed password, in any case, is the one whose SHA-256 a setting holds. One that isn't set matches nothing. */
export async function isHashed(typed: string, sha256: string): Promise<boolean> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(typed.toUpperCase()));
  const hex = Array.from(new Uint8Array(digest), byte => byte.toString(16).padStart(2, '0')).join('');
  return sha256 !== '' && hex === sha256.toLowerCase();
}
