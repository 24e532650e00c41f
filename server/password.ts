import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';

const scrypt = (password: string, salt: string): Buffer => scryptSync(password, salt, 32, { N: 1024 });

/** Returns salt and hash, separated by a colon. Upper and lower case make no difference. */
export function hashPassword(password: string): string {
  const salt = randomBytes(16).toString('hex');
  return `${salt}:${scrypt(password.toUpperCase(), salt).toString('hex')}`;
}

export function isPassword(held: string, password: string): boolean {
  const [salt, hash] = held.split(':');
  return timingSafeEqual(scrypt(password.toUpperCase(), salt), Buffer.from(hash, 'hex'));
}
