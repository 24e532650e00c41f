import { AppStorage } from './storage';

/**
 * Returns a new `SNO_LOCAL` for a visit or a bill: the current time in milliseconds, or the last number plus one if
 * that is higher. All tabs share the last number.
 */
export const newLocalNumber = (storage: AppStorage): Promise<number> =>
  storage.count('SNO_LOCAL', last => Math.max(Date.now(), last + 1));
