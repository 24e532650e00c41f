import { Scripts } from '../call';
import { partyAreaScripts } from './party-areas';
import { partySaveScripts } from './party-saves';

/** The party master, as parties are saved and changed. */
export const partyScripts: Scripts = { ...partySaveScripts, ...partyAreaScripts };
