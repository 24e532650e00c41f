import { Scripts } from '../call';

export const panelScripts: Scripts = {};
