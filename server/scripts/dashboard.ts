import { Scripts } from '../call';

/** The dashboard and administration. */
export const dashboardScripts: Scripts = {};
