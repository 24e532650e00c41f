import { Scripts } from '../call';
import { partyAreaScripts } from './party-areas';
import { partySaveScripts } from './party-saves';

/** Scripts that save parties, and allocate stations and states to users. */
export const partyScripts: Scripts = { ...partySaveScripts, ...partyAreaScripts };
