import { createStore, get, set } from 'idb-keyval';
import { giveQueuesTo, inTurn, leaveQueues, queueOwner } from './queues';
import { AppStorage, queueKeys, StorageFailure, StorageTaken } from './storage';

const raw = createStore('velmora', 'main');

describe('the queues of several users on one device', () => {
  let tab: AppStorage;
  const visit = { PARTY: 'Delta', CONN: 'secret' };
  const login = [{ usr: 'RAVI' }];

  beforeEach(async () => {
    localStorage.clear();
    tab = new AppStorage();
    for (const user of ['db/AMIT', 'db/RAVI']) {
      await giveQueuesTo(user, tab, Object.fromEntries(queueKeys.map(key => [key, undefined])));
    }
    await tab.set('login', login);
    await tab.set('formData', [visit]);
  });

  it('come back when their user returns after another one', async () => {
    await leaveQueues(tab);
    expect(await tab.get('login')).toBeNull();
    await giveQueuesTo('db/AMIT', tab);
    expect(await Promise.all(queueKeys.map(key => tab.get(key)))).toEqual(queueKeys.map(() => null));
    await giveQueuesTo('db/RAVI', tab);
    expect(await tab.get('formData')).toEqual([visit]);
  });

  it('keep their owner even if the local storage is cleared', async () => {
    localStorage.clear();
    const next = new AppStorage();
    await giveQueuesTo('db/RAVI', next);
    await leaveQueues(next);
    await giveQueuesTo('db/RAVI', next);
    expect(await next.get('formData')).toEqual([visit]);
  });

  it('keep their owner and login if the storage is full', async () => {
    const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
    await expect(giveQueuesTo('db/AMIT', tab, { login: [{ usr: 'AMIT' }] })).rejects.toThrow(StorageFailure);
    await expect(leaveQueues(tab)).rejects.toThrow(StorageFailure);
    put.mockRestore();
    expect([tab.owner, await tab.get('login'), await tab.get('formData')]).toEqual(['db/RAVI', login, [visit]]);
  });

  it('reject access from the tab of a previous user, even for a logout', async () => {
    const taken = vi.fn();
    tab.taken.subscribe(taken);
    const other = new AppStorage();
    await giveQueuesTo('db/AMIT', other, { login: [{ usr: 'AMIT' }] });
    await vi.waitFor(() => expect(taken).toHaveBeenCalled());
    for (const attempt of [() => tab.get('formData'), () => tab.set('formData', []), () => leaveQueues(tab)]) {
      await expect(attempt()).rejects.toThrow(StorageTaken);
    }
    expect([await other.get('login'), await get('owner', raw)]).toEqual([[{ usr: 'AMIT' }], 'db/AMIT']);
    await giveQueuesTo('db/RAVI', other);
    expect(await other.get('formData')).toEqual([visit]);
  });

  it('stay with their user when the database moves to another host', async () => {
    const at = (host: string): string => btoa(`shop161@${host}`);
    const park = (owner: string, list: object[]) => set(`parked/${owner}/formData`, list, raw);
    await set('owner', `${at('old')}/RAVI`, raw);
    await park(`${at('old')}/MEENA`, [{ PARTY: 'Kapoor' }]);
    await park(`${at('new')}/MEENA`, [{ PARTY: 'Verma' }]);
    await set('PHOTO_TRIPS', [{ owner: `${at('old')}/RAVI` }], raw);
    const next = new AppStorage();
    await giveQueuesTo(queueOwner(at('new'), 'RAVI'), next);
    expect(await next.get('formData')).toEqual([visit]);
    expect(await next.get('PHOTO_TRIPS')).toEqual([{ owner: 'shop161/RAVI' }]);
    await giveQueuesTo(queueOwner(at('new'), 'MEENA'), next);
    expect(await next.get('formData')).toEqual([{ PARTY: 'Verma' }, { PARTY: 'Kapoor' }]);
    expect(queueOwner('shop161', 'RAVI')).toBe('shop161/RAVI');
  });

  it('keep all simultaneous changes', async () => {
    const add = (storage: AppStorage, PARTY: string) =>
      inTurn(async () => storage.set('formData', [...((await storage.get<object[]>('formData')) ?? []), { PARTY }]));
    await Promise.all(['A', 'B', 'C'].map(name => add(tab, name)));
    expect(await tab.get('formData')).toHaveLength(4);
  });
});
