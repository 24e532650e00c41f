import { giveQueuesTo, placeOf } from './queues';
import { AppStorage, queueKeys, StorageFailure } from './storage';

describe('the queues of several users on one device', () => {
  const storage = new AppStorage();
  const queue = () => storage.get('formData');
  beforeEach(async () => {
    localStorage.clear();
    await storage.clear();
    await giveQueuesTo('db/RAVI', storage);
    await storage.set('formData', [{ PARTY: 'Delta', CONN: 'secret' }]);
  });
  afterEach(() => storage.remove(placeOf('formData', 'db/RAVI')));

  it('come back with their user, whoever worked in between', async () => {
    await giveQueuesTo('', storage);
    await storage.clear();
    await giveQueuesTo('db/AMIT', storage);
    expect(await Promise.all(queueKeys.map(key => storage.get(key)))).toEqual(queueKeys.map(() => null));
    await giveQueuesTo('db/RAVI', storage);
    expect(await queue()).toEqual([{ PARTY: 'Delta', CONN: 'secret' }]);
  });

  it('keep everything when the app is cut off between the steps of a logout', async () => {
    await storage.park('db/RAVI', ['formData']);
    // The next start still knows the user, who goes on working.
    await storage.set('formData', [{ PARTY: 'Kapoor' }]);
    await giveQueuesTo('', storage);
    await giveQueuesTo('db/RAVI', storage);
    expect(await queue()).toMatchObject([{ PARTY: 'Delta' }, { PARTY: 'Kapoor' }]);
  });

  it('stay where they are when the device refuses to write', async () => {
    const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
    await expect(giveQueuesTo('', storage)).rejects.toThrow(StorageFailure);
    put.mockRestore();
    expect(await queue()).toMatchObject([{ PARTY: 'Delta' }]);
  });
});
