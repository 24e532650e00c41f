import { Scripts } from '../call';

/** Parties as they are saved with a network, and follow-ups. */
export const followupScripts: Scripts = {};
