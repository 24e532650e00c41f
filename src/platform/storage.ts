import { createStore, del, delMany, get, keys, promisifyRequest, set, update } from 'idb-keyval';
import { Subject } from 'rxjs';
import { isSealed, seal, unseal } from './seal';

/** Thrown when the device refuses to store something. The app's error handler tells the user, whichever code wrote. */
export class StorageFailure extends Error {}
/** Thrown when this tab's user no longer owns the device, after a login or logout in another tab. */
export class StorageTaken extends Error {}

/** The names of entries that are stored or read in a special way. */
export interface StoredNames {
  /** Encrypted as a whole. */
  secret: string[];
  /** Lists whose entries hold connection data in `CONN`, the only field that is encrypted. */
  withConn: string[];
  /** Entries that can be downloaded again. One that can't be read therefore counts as missing. */
  replaceable: string[];
  /** Entries that must be lists. Anything else under these names is damaged and reads as null. */
  lists: string[];
  /**
   * Lists that belong to one user and are kept across a logout. Entries in them that aren't records are damaged and
   * skipped.
   */
  queues: readonly string[];
  /** Lists whose records name their `owner`. */
  owned: string[];
  /** Converts an owner's name from the form in which older releases stored it. Today's form stays as it is. */
  ownerName(owner: string): string;
}

const main = createStore('velmora', 'main');
/** The last number of each kind that this device has assigned. They are kept across logouts. */
const counters = createStore('velmora-counters', 'counters');

/**
 * The key under which the owner of the entries is stored. It is kept in the same database, because browsers write
 * `localStorage` to the disk much later.
 */
const ownerPlace = 'owner';
/** The prefix of keys under which an owner's queues wait while another user, or nobody, is logged in. */
const parkedPlaces = 'parked/';
const parkedPlace = (owner: string, name: string): string => `${parkedPlaces}${owner}/${name}`;
const nameOf = (place: string): string => place.slice(place.lastIndexOf('/') + 1);

/** The device's key-value storage. An absent key and a damaged entry both read as null. */
export class DeviceStorage {
  /**
   * Emits everything that is written, for code that holds an entry in memory. A removed entry comes without a value.
   */
  readonly written = new Subject<{ key: string; value?: unknown }>();

  /** Emits when another tab has changed the owner. From then on, this tab may neither read nor write. */
  readonly taken = new Subject<void>();
  /** The user for whom this tab works; empty before a login. */
  owner = '';
  private readonly tabs = new BroadcastChannel('velmora-owner');

  constructor(private readonly names: StoredNames) {
    this.tabs.onmessage = () => void this.check().catch(() => undefined);
  }

  /** Throws if the device has another owner than this tab. */
  async check(): Promise<void> {
    if (!this.owner || (await this.holder()) === this.owner) return;
    this.taken.next();
    throw new StorageTaken('Another user works on this device');
  }

  /** The device's owner, who may be another user than this tab's. */
  readonly holder = async (): Promise<string> => (await get<string>(ownerPlace, main)) ?? '';

  async get<T>(key: string): Promise<T | null> {
    await this.check();
    const value = await this.read(key);
    const name = nameOf(key);
    if (this.names.lists.includes(name) && !Array.isArray(value)) return null;
    return ((this.names.queues.includes(name) ? (value as unknown[]).filter(isRecord) : value) ?? null) as T | null;
  }

  private async read(key: string): Promise<unknown> {
    const reading = get<unknown>(key, main);
    const value = await (this.names.replaceable.includes(key) ? reading.catch(() => undefined) : reading);
    if (isSealed(value)) return unseal(value).catch(() => null);
    return this.names.withConn.includes(nameOf(key)) ? mapConn(value, once(openConn)) : value;
  }

  async set(key: string, value: unknown): Promise<void> {
    this.written.next({ key, value });
    await this.check();
    await reportRefusal(this.protect(key, value).then(stored => set(key, stored, main)));
  }

  /** Encrypts the value, or the `CONN` of its entries, where the names ask for it. */
  private async protect(key: string, value: unknown): Promise<unknown> {
    if (this.names.secret.includes(key)) return seal(value);
    return this.names.withConn.includes(nameOf(key)) ? mapConn(value, once(sealConn)) : value;
  }

  /** Whether the key is stored, without reading what may be a large list. */
  async has(key: string): Promise<boolean> {
    return (await keys(main)).includes(key);
  }

  async remove(key: string): Promise<void> {
    this.written.next({ key });
    await this.check();
    await del(key, main);
  }

  /** Removes everything except the owner's name and the parked queues. */
  async clear(): Promise<void> {
    await this.check();
    const places = (await keys<string>(main)).filter(place => place !== ownerPlace && !place.startsWith(parkedPlaces));
    for (const key of places) this.written.next({ key });
    await delMany(places, main);
  }

  /** Assigns the next number of a kind. It does so in one transaction, so that two tabs never get the same number. */
  async count(kind: string, next: (last: number) => number): Promise<number> {
    let given = 0;
    await reportRefusal(update<number>(kind, last => (given = next(last ?? 0)), counters));
    return given;
  }

  /** The key of an owner's queue, which is parked unless the device is theirs. Other lists have a single key. */
  async placeOf(key: string, owner: string): Promise<string> {
    return this.names.queues.includes(key) && owner !== (await this.holder()) ? parkedPlace(owner, key) : key;
  }

  /**
   * Makes `owner` the device's owner; after a logout it is empty. The former owner's queues are parked, and the new
   * owner's own come back. `entries` are the data of the login, written in the same transaction, so that a crash leaves
   * all or nothing changed; those without a value are removed. `renamed` maps stored owners to their new names, as
   * after a move to another database.
   */
  async handOver(
    owner: string,
    entries: Record<string, unknown> = {},
    renamed = (held: string): string => held,
  ): Promise<void> {
    const changed = Object.entries(entries).map(
      async ([key, value]) => [key, value === undefined ? value : await this.protect(key, value)] as const,
    );
    const { ownerName } = this.names;
    const names = { ...this.names, ownerName: (held: string) => renamed(ownerName(held)) };
    await reportRefusal(Promise.all(changed).then(stored => giveTo(owner, names, stored)));
    this.owner = owner;
    for (const [key, value] of Object.entries(entries)) this.written.next({ key, value });
    this.tabs.postMessage(owner);
  }
}

const isRecord = (entry: unknown): boolean => typeof entry === 'object' && entry !== null && !Array.isArray(entry);

const reportRefusal = (write: Promise<void>): Promise<void> =>
  write.catch((cause: unknown) => {
    throw new StorageFailure('The device refused to store', { cause });
  });

/** Runs in one IndexedDB transaction. It would end too early if anything but its own requests were awaited here. */
const giveTo = (owner: string, names: StoredNames, entries: (readonly [string, unknown])[]): Promise<void> =>
  main('readwrite', async store => {
    const done = promisifyRequest(store.transaction);
    const read = (place: string): Promise<unknown> => promisifyRequest(store.get(place));
    const put = (value: unknown, place: string) =>
      value === undefined ? store.delete(place) : store.put(value, place);
    try {
      await renameOwners(store, names);
      const before = names.ownerName(((await read(ownerPlace)) as string | undefined) ?? '');
      const stays = ['', owner].includes(before);
      for (const name of names.queues) {
        const places = [name, parkedPlace(before, name), parkedPlace(owner, name)];
        const [open, aside, own] = await Promise.all(places.map(read));
        if (!stays) put(joined(aside, open), parkedPlace(before, name));
        put(joined(own, stays ? open : undefined), name);
        store.delete(parkedPlace(owner, name));
      }
      for (const [key, value] of entries) put(value, key);
      store.put(owner, ownerPlace);
    } catch {
      // Without this, the browser would commit what was written before the error.
      store.transaction.abort();
    }
    return done;
  });

/**
 * Moves parked queues, and the `owner` of records, from a former name to the present one. Queues that meet are joined.
 */
async function renameOwners(store: IDBObjectStore, { owned, ownerName }: StoredNames): Promise<void> {
  const parked = IDBKeyRange.bound(parkedPlaces, `${parkedPlaces}\uffff`);
  for (const place of (await promisifyRequest(store.getAllKeys(parked))) as string[]) {
    const owner = place.slice(parkedPlaces.length, place.lastIndexOf('/'));
    const present = parkedPlace(ownerName(owner), nameOf(place));
    if (present === place) continue;
    const [held, moved] = await Promise.all([present, place].map(key => promisifyRequest(store.get(key))));
    store.put(joined(held, moved), present);
    store.delete(place);
  }
  for (const key of owned) {
    const list = (await promisifyRequest(store.get(key))) as { owner: string }[] | undefined;
    if (!Array.isArray(list) || list.every(({ owner }) => ownerName(owner) === owner)) continue;
    store.put(
      list.map(record => ({ ...record, owner: ownerName(record.owner) })),
      key,
    );
  }
}

const joined = (one: unknown, other: unknown): unknown =>
  one === undefined && other === undefined ? undefined : [one ?? [], other ?? []].flat();

type Change = (conn: unknown) => Promise<unknown>;

/** Remembers the results, since the entries of a long queue share one connection text. */
function once(change: Change): Change {
  const known = new Map<unknown, Promise<unknown>>();
  return conn => {
    const changed = known.get(conn) ?? change(conn);
    known.set(conn, changed);
    return changed;
  };
}

const sealConn: Change = async conn => (typeof conn === 'string' ? seal(conn) : conn);

/** Returns an empty text if it can't be decrypted, since the rest of the entry is still useful. */
const openConn: Change = async conn => (isSealed(conn) ? await unseal(conn).catch(() => '') : conn);

/** Applies `change` to every `CONN` in the value, at any depth. */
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
