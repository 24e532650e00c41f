import { Scripts } from '../call';

export const partyScripts: Scripts = {};
