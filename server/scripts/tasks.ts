import { Scripts } from '../call';

export const taskScripts: Scripts = {};
