import { Injectable } from '@angular/core';
import { clear, createStore, del, delMany, get, getMany, keys, set, setMany } from 'idb-keyval';
import { Subject } from 'rxjs';
import { isSealed, seal, unseal } from './seal';

/** A write that the device refused; the app tells the user whoever wrote. */
export class StorageFailure extends Error {}

const encryptedWhole = ['login', 'logininfo'];
/** Their entries carry connection data in `CONN`. */
const encryptedConn = ['formData', 'CheckOutData', 'ATTENDANCE'];

const main = createStore('velmora', 'main');
const parked = createStore('velmora-parked', 'parked');

/** The app's key-value storage. An absent key and a damaged encrypted entry both read as null. */
@Injectable({ providedIn: 'root' })
export class AppStorage {
  /** What is being written, for those who hold an entry in memory. A removed entry comes without a value. */
  readonly written = new Subject<{ key: string; value?: unknown }>();

  async get<T>(key: string): Promise<T | null> {
    const value = await get<unknown>(key, main);
    if (value === undefined) return null;
    if (encryptedWhole.includes(key)) return (isSealed(value) ? await unseal(value).catch(() => null) : value) as T;
    return (encryptedConn.includes(key) ? await mapConn(value, openConn) : value) as T;
  }

  async set(key: string, value: unknown): Promise<void> {
    this.written.next({ key, value });
    let stored = value;
    if (encryptedWhole.includes(key)) stored = await seal(value);
    else if (encryptedConn.includes(key)) stored = await mapConn(value, sealConn());
    try {
      await set(key, stored, main);
    } catch (failure) {
      throw new StorageFailure(`${key} was not stored`, { cause: failure });
    }
  }

  /** Whether the key is stored, without reading what may be a large list. */
  async has(key: string): Promise<boolean> {
    return (await keys(main)).includes(key);
  }

  remove(key: string): Promise<void> {
    this.written.next({ key });
    return del(key, main);
  }

  async clear(): Promise<void> {
    for (const key of await keys<string>(main)) this.written.next({ key });
    await clear(main);
  }

  /** Puts entries aside under an owner's name, where `clear` doesn't reach. */
  async park(owner: string, names: string[]): Promise<void> {
    const values = await getMany<unknown>(names, main);
    const held = names.flatMap((name, i): [string, unknown][] =>
      values[i] === undefined ? [] : [[`${owner}/${name}`, values[i]]],
    );
    await setMany(held, parked);
    await delMany(names, main);
  }

  /** Brings an owner's entries back. */
  async unpark(owner: string, names: string[]): Promise<void> {
    const places = names.map(name => `${owner}/${name}`);
    const values = await getMany<unknown>(places, parked);
    const held = names.flatMap((name, i): [string, unknown][] => (values[i] === undefined ? [] : [[name, values[i]]]));
    await setMany(held, main);
    await delMany(places, parked);
  }
}

type ConnMap = (conn: unknown) => Promise<unknown>;

/** One seal for all entries that carry the same text, so that a long queue is written in one go. */
function sealConn(): ConnMap {
  const known = new Map<unknown, Promise<unknown>>();
  return conn => {
    if (typeof conn !== 'string') return Promise.resolve(conn);
    if (!known.has(conn)) known.set(conn, seal(conn));
    return known.get(conn) as Promise<unknown>;
  };
}

/** A text that can't be read any more is dropped; the rest of the entry still counts. */
const openConn: ConnMap = async conn => (isSealed(conn) ? await unseal(conn).catch(() => '') : conn);

async function mapConn(value: unknown, change: ConnMap): Promise<unknown> {
  if (Array.isArray(value)) return Promise.all(value.map(entry => mapConn(entry, change)));
  if (Object.prototype.toString.call(value) !== '[object Object]') return value;
  const entries = Object.entries(value as object).map(async ([name, held]) => [
    name,
    name === 'CONN' ? await change(held) : await mapConn(held, change),
  ]);
  return Object.fromEntries(await Promise.all(entries));
}
