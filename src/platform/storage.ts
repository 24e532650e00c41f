import { createStore, del, delMany, get, keys, promisifyRequest, set, update } from 'idb-keyval';
import { Subject } from 'rxjs';
import { isSealed, seal, unseal } from './seal';

/** A write that the device refused; the app tells the user whoever wrote. */
export class StorageFailure extends Error {}

/** Which of the app's entries need care, by their names. */
export interface StoredNames {
  /** Encrypted whole. */
  secret: string[];
  /** Lists whose entries carry connection data in `CONN`, which alone is encrypted. */
  withConn: string[];
  /** What the service sends again: where it can't be read, it counts as missing. */
  replaceable: string[];
  /** Anything but a list under these names is damage. */
  lists: string[];
}

const main = createStore('velmora', 'main');
/** The last number of each kind that this device gave. They outlive a logout. */
const counters = createStore('velmora-counters', 'counters');

/** Where an owner's entries lie while another one works on this device. */
const parkedPlaces = 'parked/';
export const parkedPlace = (owner: string, name: string): string => `${parkedPlaces}${owner}/${name}`;
const nameOf = (place: string): string => place.slice(place.lastIndexOf('/') + 1);

/** The device's key-value storage. An absent key and a damaged entry both read as null. */
export class DeviceStorage {
  /** What is being written, for those who hold an entry in memory. A removed entry comes without a value. */
  readonly written = new Subject<{ key: string; value?: unknown }>();

  constructor(private readonly names: StoredNames) {}

  async get<T>(key: string): Promise<T | null> {
    const value = await this.read(key);
    return this.names.lists.includes(nameOf(key)) && !Array.isArray(value) ? null : ((value ?? null) as T | null);
  }

  private async read(key: string): Promise<unknown> {
    const reading = get<unknown>(key, main);
    const value = await (this.names.replaceable.includes(key) ? reading.catch(() => undefined) : reading);
    if (isSealed(value)) return unseal(value).catch(() => null);
    return this.names.withConn.includes(nameOf(key)) ? mapConn(value, once(openConn)) : value;
  }

  async set(key: string, value: unknown): Promise<void> {
    this.written.next({ key, value });
    await reportRefusal(this.write(key, value));
  }

  private async write(key: string, value: unknown): Promise<void> {
    let stored = value;
    if (this.names.secret.includes(key)) stored = await seal(value);
    else if (this.names.withConn.includes(nameOf(key))) stored = await mapConn(value, once(sealConn));
    await set(key, stored, main);
  }

  /** Whether the key is stored, without reading what may be a large list. */
  async has(key: string): Promise<boolean> {
    return (await keys(main)).includes(key);
  }

  remove(key: string): Promise<void> {
    this.written.next({ key });
    return del(key, main);
  }

  /** Empties the storage but for what is parked. */
  async clear(): Promise<void> {
    const places = (await keys<string>(main)).filter(place => !place.startsWith(parkedPlaces));
    for (const key of places) this.written.next({ key });
    await delMany(places, main);
  }

  /** The next number of its kind; one transaction gives it, so two tabs never get the same. */
  async count(kind: string, next: (last: number) => number): Promise<number> {
    let given = 0;
    await reportRefusal(update<number>(kind, last => (given = next(last ?? 0)), counters));
    return given;
  }

  /** Puts lists aside under an owner's name, where `clear` doesn't reach. */
  park(owner: string, names: string[]): Promise<void> {
    return move(names.map(name => [name, parkedPlace(owner, name)]));
  }

  /** Brings an owner's lists back. */
  unpark(owner: string, names: string[]): Promise<void> {
    return move(names.map(name => [parkedPlace(owner, name), name]));
  }
}

const reportRefusal = (write: Promise<void>): Promise<void> =>
  write.catch((cause: unknown) => {
    throw new StorageFailure('The device refused to store', { cause });
  });

/** Moves lists in one step: wherever the app is cut off, each entry stands in exactly one place. */
function move(ways: [from: string, to: string][]): Promise<void> {
  const moves = main('readwrite', store => {
    for (const [from, to] of ways) {
      const moved = store.get(from);
      const there = store.get(to);
      there.onsuccess = () => {
        if (moved.result === undefined) return;
        try {
          store.put([there.result ?? [], moved.result].flat(), to);
          store.delete(from);
        } catch {
          // The zone would swallow it here, and the step would end half done.
          store.transaction.abort();
        }
      };
    }
    return promisifyRequest(store.transaction);
  });
  return reportRefusal(moves);
}

type Change = (conn: unknown) => Promise<unknown>;

/** The entries of a long queue share their connection text, so each one is changed once. */
function once(change: Change): Change {
  const known = new Map<unknown, Promise<unknown>>();
  return conn => {
    const changed = known.get(conn) ?? change(conn);
    known.set(conn, changed);
    return changed;
  };
}

const sealConn: Change = async conn => (typeof conn === 'string' ? seal(conn) : conn);

/** A text that can't be read any more is dropped; the rest of the entry still counts. */
const openConn: Change = async conn => (isSealed(conn) ? await unseal(conn).catch(() => '') : conn);

/** Changes the connection texts of entries, wherever they stand; all else stays the same object. */
async function mapConn(value: unknown, change: Change): Promise<unknown> {
  if (Array.isArray(value)) return Promise.all(value.map(entry => mapConn(entry, change)));
  if (Object.prototype.toString.call(value) !== '[object Object]') return value;
  const deeper = Object.entries(value as object).filter(([name, held]) => name === 'CONN' || typeof held === 'object');
  const changed = deeper.map(async ([name, held]) => [
    name,
    name === 'CONN' ? await change(held) : await mapConn(held, change),
  ]);
  return { ...(value as object), ...Object.fromEntries(await Promise.all(changed)) };
}
