import { createHash } from 'node:crypto';
import { demoPassword } from './demo/companies';

/** As the app compares it: letter case doesn't count. */
const sha256 = (password: string): string => createHash('sha256').update(password.toUpperCase()).digest('hex');

/** The `settings.json` of this server. A deployment writes its own; what is not named here keeps its default. */
export const settings = (): Record<string, unknown> => ({
  rename_password_sha256: sha256(demoPassword),
  map_password_sha256: sha256(demoPassword),
  // Without a key for a map service the sketch's beelines stand for the ways that the demo's people travelled.
  map_sketch: true,
});
