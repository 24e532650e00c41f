import { Scripts } from '../call';

/** The party master, as parties are saved and changed. */
export const partyScripts: Scripts = {};
