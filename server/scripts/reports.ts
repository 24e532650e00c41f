import { Scripts } from '../call';

export const reportScripts: Scripts = {};
