import { createHash } from 'node:crypto';
import { demoPassword } from './demo/companies';

/** Hashes a password like the app, which ignores upper and lower case. */
const sha256 = (password: string): string => createHash('sha256').update(password.toUpperCase()).digest('hex');

/**
 * The app's `settings.json` as this server sends it; a deployment has its own. Missing settings keep their defaults.
 */
export const settings = (): Record<string, unknown> => ({
  rename_password_sha256: sha256(demoPassword),
  map_password_sha256: sha256(demoPassword),
  // Without a map key the app draws a sketch. This makes its straight-line distances count as travelled.
  map_sketch: true,
});
