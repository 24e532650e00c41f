import { Scripts } from '../call';

/** Projects and compliance checklists. */
export const projectScripts: Scripts = {};
