import { AppStorage, databaseUser } from './storage';

export const queueOwner = (varCusr: string, varUsr: string): string => `${databaseUser(varCusr)}/${varUsr}`;

/** Runs changes of stored lists one after the other, in whichever tab they begin, so that none undoes another. */
export const inTurn = async <T>(change: () => Promise<T>): Promise<T> =>
  navigator.locks.request('velmora-lists', change) as Promise<T>;

const databaseOf = (owner: string): string => owner.slice(0, owner.lastIndexOf('/'));

/**
 * The queues belong to one user of one company database. Whoever comes next neither sees nor uploads them: they are put
 * aside, and come back with their owner. The entries are what is stored of the login. Where the company had another database
 * until now, all its users keep what waits here.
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
 * The same once the service has let somebody in, which tells the present database of this company. `company`
 * names the edition as well: users of another one may have another database.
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

/** After a logout the device is nobody's. A tab whose user was logged out in another one leaves all as it is. */
export const leaveQueues = (storage: AppStorage): Promise<void> =>
  inTurn(async () => {
    await storage.check();
    await storage.handOver('', { login: undefined, logininfo: undefined });
    await storage.clear();
  });
