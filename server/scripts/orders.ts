import { Scripts } from '../call';

/** Sale orders, requisitions and the product master. */
export const orderScripts: Scripts = {};
