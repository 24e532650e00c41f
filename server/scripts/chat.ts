import { Scripts } from '../call';

export const chatScripts: Scripts = {};
