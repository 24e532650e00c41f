import { Scripts } from '../call';

/** The map of a user's day and its distances. */
export const mapScripts: Scripts = {};
