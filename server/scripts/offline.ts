import { Scripts } from '../call';

export const offlineScripts: Scripts = {};
