import { Scripts } from '../call';
import { accountScripts } from './admin-accounts';
import { markingScripts } from './admin-marking';
import { mediaScripts } from './admin-media';

/** The dashboard and administration. */
export const dashboardScripts: Scripts = { ...accountScripts, ...markingScripts, ...mediaScripts };
