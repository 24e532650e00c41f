import { parkedPlace } from '../platform/storage';
import { AppStorage, queueKeys } from './storage';

const ownerKey = 'queue_owner';

export const queueOwner = (varCusr: string, varUsr: string): string => `${varCusr}/${varUsr}`;
/** Whose queues lie open now; nobody's after a logout. */
export const presentOwner = (): string => localStorage.getItem(ownerKey) ?? '';

let last: Promise<unknown> = Promise.resolve();

/** Runs changes of stored lists one after the other, so that none undoes another. */
export function inTurn<T>(change: () => Promise<T>): Promise<T> {
  const run = last.then(change);
  last = run.catch(() => undefined);
  return run;
}

/**
 * The queues belong to one user of one company database. Whoever comes next neither sees nor uploads them: they are put
 * aside, and come back with their owner. An empty owner is nobody, as after a logout.
 */
export function giveQueuesTo(owner: string, storage: AppStorage): Promise<void> {
  return inTurn(async () => {
    const before = presentOwner();
    if (before && before !== owner) await storage.park(before, [...queueKeys]);
    localStorage.setItem(ownerKey, owner);
    if (owner) await storage.unpark(owner, [...queueKeys]);
  });
}

/** Where an owner's queue lies; other lists have one place only. */
export const placeOf = (key: string, owner: string): string =>
  owner === presentOwner() || !(queueKeys as readonly string[]).includes(key) ? key : parkedPlace(owner, key);
