import { createStore, del, delMany, get, keys, promisifyRequest, set, update } from 'idb-keyval';
import { Subject } from 'rxjs';
import { isSealed, seal, unseal } from './seal';

/** A write that the device refused; the app tells the user whoever wrote. */
export class StorageFailure extends Error {}
/** Somebody else works on this device since, or nobody. */
export class StorageTaken extends Error {}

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
  /** Lists that belong to one user and outlive a logout. What is no record in them is damage. */
  queues: readonly string[];
  /** Lists whose records name their `owner`. */
  owned: string[];
  /** How an owner is written today. What stands under an older form is brought to this one. */
  ownerName(owner: string): string;
}

const main = createStore('velmora', 'main');
/** The last number of each kind that this device gave. They outlive a logout. */
const counters = createStore('velmora-counters', 'counters');

/** Whose the entries are. It stands beside them, since the browser writes its string store to the disk much later. */
const ownerPlace = 'owner';
/** Where an owner's lists lie while another one works on this device. */
const parkedPlaces = 'parked/';
const parkedPlace = (owner: string, name: string): string => `${parkedPlaces}${owner}/${name}`;
const nameOf = (place: string): string => place.slice(place.lastIndexOf('/') + 1);

/** The device's key-value storage. An absent key and a damaged entry both read as null. */
export class DeviceStorage {
  /** What is being written, for those who hold an entry in memory. A removed entry comes without a value. */
  readonly written = new Subject<{ key: string; value?: unknown }>();

  /** Says that another tab has changed the owner: nothing here may be read or written any more. */
  readonly taken = new Subject<void>();
  /** As whom this tab works; nobody before a login. */
  owner = '';
  private readonly tabs = new BroadcastChannel('velmora-owner');

  constructor(private readonly names: StoredNames) {
    this.tabs.onmessage = () => void this.check().catch(() => undefined);
  }

  /** Fails where the device's owner is no longer this tab's. */
  async check(): Promise<void> {
    if (!this.owner || (await this.holder()) === this.owner) return;
    this.taken.next();
    throw new StorageTaken('Another user works on this device');
  }

  /** Whose the device is, whoever this tab works for. */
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

  /** The value as it may lie on the disk. */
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

  /** Empties the storage but for what is parked. */
  async clear(): Promise<void> {
    await this.check();
    const places = (await keys<string>(main)).filter(place => place !== ownerPlace && !place.startsWith(parkedPlaces));
    for (const key of places) this.written.next({ key });
    await delMany(places, main);
  }

  /** The next number of its kind; one transaction gives it, so two tabs never get the same. */
  async count(kind: string, next: (last: number) => number): Promise<number> {
    let given = 0;
    await reportRefusal(update<number>(kind, last => (given = next(last ?? 0)), counters));
    return given;
  }

  /** Where an owner's queue lies; other lists have one place only. */
  async placeOf(key: string, owner: string): Promise<string> {
    return this.names.queues.includes(key) && owner !== (await this.holder()) ? parkedPlace(owner, key) : key;
  }

  /**
   * Gives the device to an owner, and to nobody after a logout: the queues of the one before are put aside, the owner's
   * own come back, and what belongs to the login changes with them. An entry without a value is removed. Wherever the app
   * is cut off, all of it has happened or nothing. `renamed` tells what an owner is called from now on.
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

/** All of it happens in one transaction. Nothing but its own reads may be awaited there, or it ends too early. */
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
      // Else the step could end half done.
      store.transaction.abort();
    }
    return done;
  });

/** What is parked, or names its owner, under a former name. Lists that meet are joined. */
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
