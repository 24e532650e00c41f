import { Scripts } from '../call';

/** Counter billing. */
export const posScripts: Scripts = {};
