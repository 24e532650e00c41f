import { AppStorage, databaseUser } from './storage';

export const queueOwner = (varCusr: string, varUsr: string): string => `${databaseUser(varCusr)}/${varUsr}`;

/** Runs changes of stored lists one after the other, in whichever tab they begin, so that none undoes another. */
export const inTurn = async <T>(change: () => Promise<T>): Promise<T> =>
  navigator.locks.request('velmora-lists', change) as Promise<T>;

/**
 * The queues belong to one user of one company database. Whoever comes next neither sees nor uploads them: they are put
 * aside, and come back with their owner. The entries are what is stored of the login.
 */
export const giveQueuesTo = (
  owner: string,
  storage: AppStorage,
  entries?: Record<string, unknown>,
  former?: string,
): Promise<void> => inTurn(() => storage.handOver(owner, entries, former));

/**
 * The same for whom the service has just let in: `login` says for which company, and as whom. That stays so where the company
 * gets another database, and what waits here is still his.
 */
export async function giveQueuesByLogin(
  login: string[],
  owner: string,
  storage: AppStorage,
  entries: Record<string, unknown>,
  former = owner,
): Promise<void> {
  const place = `OWNER ${login.join('/')}`;
  await giveQueuesTo(owner, storage, entries, localStorage.getItem(place) ?? former);
  localStorage.setItem(place, owner);
}

/** After a logout the device is nobody's. A tab whose user was logged out in another one leaves all as it is. */
export const leaveQueues = (storage: AppStorage): Promise<void> =>
  inTurn(async () => {
    await storage.check();
    await storage.handOver('', { login: undefined, logininfo: undefined });
    await storage.clear();
  });
