import { Scripts } from '../call';

/** Visits, the working day and beat plans, as they are recorded with a network. */
export const visitScripts: Scripts = {};
