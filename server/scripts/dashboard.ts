import { Scripts } from '../call';
import { accountScripts } from './admin-accounts';
import { markingScripts } from './admin-marking';
import { mediaScripts } from './admin-media';

/** Scripts for the dashboard and the administration pages. */
export const dashboardScripts: Scripts = { ...accountScripts, ...markingScripts, ...mediaScripts };
