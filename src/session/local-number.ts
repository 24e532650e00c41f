import { AppStorage } from './storage';

/**
 * The `SNO_LOCAL` of a visit or a bill: the millisecond, or one more than the last that this device gave in any tab.
 */
export const newLocalNumber = (storage: AppStorage): Promise<number> =>
  storage.count('SNO_LOCAL', last => Math.max(Date.now(), last + 1));
