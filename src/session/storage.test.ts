import { createStore, get, set } from 'idb-keyval';
import { AppStorage } from './storage';

const raw = createStore('velmora', 'main');

describe('AppStorage', () => {
  const storage = new AppStorage();
  beforeEach(() => storage.clear());

  it('encrypts credentials and connection data, and returns them decrypted', async () => {
    const queue = [{ PARTY: 'Delta', CONN: '&CNSTR=secret' }, { PARTY: 'Kapoor' }];
    await storage.set('login', [{ pwd: 'secret' }]);
    await storage.set('formData', queue);
    const held = JSON.stringify([await get('login', raw), await get('formData', raw)]);
    expect(held).toContain('Delta');
    expect(held).not.toContain('secret');
    expect(await storage.get('login')).toEqual([{ pwd: 'secret' }]);
    expect(await storage.get('formData')).toEqual(queue);
  });

  it('returns null for a damaged login, and the intact part of a queue entry', async () => {
    const damaged = { sealed: new ArrayBuffer(20), iv: new Uint8Array(12) };
    await set('login', damaged, raw);
    await set('formData', [{ PARTY: 'Delta', CONN: damaged }], raw);
    expect(await storage.get('login')).toBeNull();
    expect(await storage.get('formData')).toEqual([{ PARTY: 'Delta', CONN: '' }]);
  });

  it('returns null if a stored list is not an array', async () => {
    await set('PARTYLIST', 'damaged', raw);
    await set('formData', { PARTY: 'Delta' }, raw);
    expect(await Promise.all([storage.get('PARTYLIST'), storage.get('formData')])).toEqual([null, null]);
  });

  it('drops queue entries that are not records', async () => {
    await set('formData', [null, { PARTY: 'Delta' }, 'damaged', []], raw);
    expect(await storage.get('formData')).toEqual([{ PARTY: 'Delta' }]);
  });
});
