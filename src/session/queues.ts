import { AppStorage, databaseUser } from './storage';

export const queueOwner = (varCusr: string, varUsr: string): string => `${databaseUser(varCusr)}/${varUsr}`;

/** Runs changes of stored lists one at a time, across all open tabs, so that no change overwrites another. */
export const inTurn = async <T>(change: () => Promise<T>): Promise<T> =>
  navigator.locks.request('velmora-lists', change) as Promise<T>;

const databaseOf = (owner: string): string => owner.slice(0, owner.lastIndexOf('/'));

/**
 * Makes `owner`, a user of one company database, the owner of this device. The previous owner's queues are put aside,
 * so that nobody else sees or uploads them, and come back when that user logs in again. `entries`, such as the new
 * login, are stored in the same transaction. `former` is the company's previous database: the queues that its users
 * left here are assigned to the new one.
 */
export const giveQueuesTo = (
  owner: string,
  storage: AppStorage,
  entries?: Record<string, unknown>,
  former = databaseOf(owner),
): Promise<void> => {
  const renamed = (held: string): string =>
    databaseOf(held) === former ? databaseOf(owner) + held.slice(former.length) : held;
  return inTurn(() => storage.handOver(owner, entries, renamed));
};

/**
 * Calls `giveQueuesTo` when the server has named the company's current database: after a login, or when the user enters
 * an edition. The database is remembered, to notice when the company gets another one. `company` includes the edition,
 * because each edition may have its own database.
 */
export async function giveQueuesByLogin(
  company: string,
  owner: string,
  storage: AppStorage,
  entries: Record<string, unknown>,
  former = owner,
): Promise<void> {
  const place = `DATABASE ${company}`;
  await giveQueuesTo(owner, storage, entries, localStorage.getItem(place) ?? databaseOf(former));
  localStorage.setItem(place, databaseOf(owner));
}

/**
 * Leaves the device without an owner, after a logout. Throws if the user was logged out in another tab, where somebody
 * else may be working by now.
 */
export const leaveQueues = (storage: AppStorage): Promise<void> =>
  inTurn(async () => {
    await storage.check();
    await storage.handOver('', { login: undefined, logininfo: undefined });
    await storage.clear();
  });
