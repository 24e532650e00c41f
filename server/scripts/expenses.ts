import { Scripts } from '../call';

/** Expenses and collections. */
export const expenseScripts: Scripts = {};
