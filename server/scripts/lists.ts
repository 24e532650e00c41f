import { Scripts } from '../call';

export const listScripts: Scripts = {};
