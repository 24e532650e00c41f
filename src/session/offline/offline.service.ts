import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Observable, Subject } from 'rxjs';
import { AppStorage, QueueKey, queueKeys, StorageFailure } from '../storage';
import { inTurn } from '../queues';
import { AnyRow, GentblGroup, GentblRow, PartyRow } from '../rows';
import { UserService } from '../user/user.service';
import { isOf, rowOfRecord } from '../party-row';
import {
  CheckOutEntry,
  PartySaveRequest,
  PosQueueEntry,
  QueueEntry,
  SavedPartyRow,
  StoredLists,
  VisitQueueEntry,
} from './entries';
import { Master, masters } from './masters';
import { bookHere, changedParties } from './newer-here';
import { ownNames } from './taken-names';
import {
  asSent,
  isFor,
  isHeld,
  Outcome,
  outcomes,
  portions,
  report,
  underServerNames,
  UploadAnswer,
  uploads,
  whatStays,
  withServerNames,
} from './uploads';

/** How much of a master list the device holds; `calling` is "NO" until the service has answered, then "YES". */
export interface MasterRow extends Master {
  count: number;
  status: boolean;
  calling: '' | 'NO' | 'YES';
}

/** What the Sync Data page shows of one user's data. */
class SyncState {
  /** The entries of each queue, or for a moment the service's answer to them. */
  readonly queues: { [Key in QueueKey]: StoredLists[Key][] } = {
    formData: [],
    partyFormData: [],
    partyMODData: [],
    CheckOutData: [],
    vts_kotretail: [],
    vts_beatplan: [],
  };
  /** How far the upload of a queue is. Until it is over, the queue isn't sent again. */
  readonly stage: { [Key in QueueKey]?: 'SENDING' | 'ANSWERED' } = {};
  /** New parties are on their way, and others wait for them. */
  parties?: Promise<void>;
  readonly masters = masters.map((master): MasterRow => ({ ...master, count: 0, status: false, calling: '' }));

  constructor(readonly owner: string) {}
}

interface UploadSteps {
  /** New parties that the service doesn't have yet: what is theirs waits. */
  after?: PartySaveRequest[];
  /** Entries that the service has mistaken for others, as they go up once more. */
  again?(sent: QueueEntry[], rows: QueueEntry[], sync: SyncState): Promise<QueueEntry[]>;
  /** Runs on the answers, before anything leaves the queue. */
  accept?(rows: QueueEntry[], sync: SyncState): Promise<void>;
  /** Starts when everything was sent, while the answers are still shown. */
  next?(): void;
}

/** Entries of a shown or stored queue that the service doesn't have. A check-out that travels with its visit is none. */
export const countWaiting = (key: QueueKey, entries: QueueEntry[]): number =>
  entries.filter(entry => entry.STATUS !== 'SUCCESS' && (key !== 'CheckOutData' || isHeld(entry))).length;

const pause = (milliseconds: number): Promise<void> => new Promise(done => setTimeout(done, milliseconds));

/** What a user records without the service, its upload, and the lists that such work needs on the device. */
@Injectable({ providedIn: 'root' })
export class OfflineService {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);

  /** It belongs to one user: a late answer to the user before reaches a state that nobody sees. */
  sync = new SyncState('');
  /** The service took parties or their changes: the master lists want a new download. */
  readonly changeLocalPartyStorageData = new Subject<void>();
  /** Entries have left this queue, or the lists that know of them have come anew. */
  readonly uploaded = new Subject<QueueKey>();

  private questions = 0;
  /** The last question whose answer a list knows: one to an earlier question that comes later is older than the list. */
  private readonly newest = new Map<string, number>();

  /** The one way to change a stored list: changes run in turn, each on what the one before left. */
  updateList<Key extends keyof StoredLists>(
    key: Key,
    change: (list: StoredLists[Key][]) => StoredLists[Key][],
    owner = this.storage.owner,
  ): Promise<StoredLists[Key][]> {
    return inTurn(async () => {
      const place = await this.storage.placeOf(key, owner);
      const list = change((await this.storage.get(place)) ?? []);
      await this.storage.set(place, list);
      // A browser that runs short of space may clear away all that isn't marked to stay. Firefox asks its user.
      if (list.length === 1 && queueKeys.some(name => name === key)) void navigator.storage?.persist?.();
      return list;
    });
  }

  private queue = async <Key extends QueueKey>(key: Key): Promise<StoredLists[Key][]> =>
    (await this.storage.get<StoredLists[Key][]>(key)) ?? [];

  /** How many entries wait for an upload on this device. */
  async waiting(): Promise<number> {
    const queues = await Promise.all(queueKeys.map(key => this.queue(key)));
    return queues.reduce((sum, queue, place) => sum + countWaiting(queueKeys[place], queue), 0);
  }

  /** The rows of one type of the downloaded settings table, or one row with `ERROR`. */
  async getGentbl(type: string): Promise<GentblRow[]> {
    const groups = (await this.storage.get<GentblGroup[]>('GENTBL')) ?? [];
    const rows = groups.find(({ TYPE }) => TYPE === type)?.DATA ?? [];
    return rows.length ? rows : [{ ERROR: 'No data found' }];
  }

  /** Shows what the device holds: the queues and the master lists. */
  async load(): Promise<void> {
    if (this.sync.owner !== this.storage.owner) this.sync = new SyncState(this.storage.owner);
    const { sync } = this;
    await Promise.all(queueKeys.map(key => this.showQueue(sync, key)));
    await Promise.all(sync.masters.map(async row => mark(row, await this.storage.get(row.key))));
  }

  /** The page may stand open while the company gets another database, and its user another owner's name. */
  async catchUp(): Promise<void> {
    if (this.sync.owner !== this.storage.owner) await this.load();
  }

  private async showQueue<Key extends QueueKey>(sync: SyncState, key: Key): Promise<void> {
    const stored = await this.storage.get<StoredLists[Key][]>(await this.storage.placeOf(key, sync.owner));
    if (sync.stage[key] !== 'ANSWERED') sync.queues[key] = (stored ?? []) as SyncState['queues'][Key];
  }

  /**
   * New parties, visits and check-outs one after the other, since each may need the one before. A change may be one of a
   * party that the service doesn't know yet: then it follows the new parties.
   */
  async uploadVisits(): Promise<void> {
    const [parties, changes] = await Promise.all([this.queue('partyFormData'), this.queue('partyMODData')]);
    if (changes.length && !parties.length) void this.getmodPartyObject();
    await (parties.length ? this.getPartyObject() : this.getObject());
  }

  /** New parties first: their visits and changes take the names that the service gives, and follow. */
  getPartyObject(): Promise<void> {
    const { sync } = this;
    return (sync.parties ??= this.sendParties().finally(() => (sync.parties = undefined)));
  }

  private async sendParties(): Promise<void> {
    const { sync } = this;
    const saved = await this.upload('partyFormData', {
      again: async (sent, rows, sync) => {
        const names = sync.owner === this.storage.owner ? await ownNames(this.user, sent, rows) : [];
        if (!names.length) return [];
        await this.takeNames(names, sync);
        await this.updateList('partyFormData', list => underServerNames(list, names), sync.owner);
        const others = sent.filter(({ party }) => names.some(({ OLD_PARTY }) => OLD_PARTY === party));
        return underServerNames(others, names);
      },
      accept: async (rows, sync) => {
        await this.takeNames(rows, sync);
        await this.addToMaster(rows, sync.queues.partyMODData, sync.owner).catch(ignoreFull);
      },
      // Whatever became of them, visits of other parties don't wait for them.
      next: () => void pause(500).then(() => this.followParties(sync)),
    });
    if (saved) this.changeLocalPartyStorageData.next();
  }

  private async followParties({ owner }: SyncState): Promise<void> {
    if (owner === this.storage.owner && navigator.onLine) {
      await Promise.all([this.getmodPartyObject(), this.getObject()]);
    }
  }

  /** What else waits for these parties goes up under the names that they have now. */
  private async takeNames(rows: SavedPartyRow[], { owner, queues }: SyncState): Promise<void> {
    queues.formData = await this.updateList('formData', visits => withServerNames(visits, rows), owner);
    queues.partyMODData = await this.updateList('partyMODData', list => underServerNames(list, rows), owner);
    if (rows.every(({ PARTY, OLD_PARTY }) => PARTY === OLD_PARTY)) return;
    queues.vts_kotretail = await this.updateList('vts_kotretail', list => underServerNames(list, rows), owner);
    queues.vts_beatplan = await this.updateList('vts_beatplan', list => underServerNames(list, rows), owner);
  }

  /**
   * They leave the queue now, and a new master may be long in coming: who works on must still find them. One that was asked
   * for before the upload doesn't know them.
   */
  private async addToMaster(saved: SavedPartyRow[], changes: PartySaveRequest[], owner: string): Promise<void> {
    if (owner !== this.storage.owner) return;
    const queue = await this.queue('partyFormData');
    const made = saved.flatMap(({ OLD_PARTY, PARTY, STATUS }) => {
      const record = STATUS !== 'ERROR' && queue.find(({ party }) => party === OLD_PARTY);
      const change = changes.find(isOf({ PARTY })) ?? {};
      return record ? [{ ...rowOfRecord(record), ...rowOfRecord(change), PARTY }] : [];
    });
    const withMade = (list: PartyRow[]): PartyRow[] => {
      const known = new Set(list.map(({ PARTY }) => PARTY));
      return [...list, ...made.filter(({ PARTY }) => !known.has(PARTY))];
    };
    this.user.partiesSaved(withMade);
    if (await this.storage.has('PARTYLIST')) await this.updateList('PARTYLIST', withMade);
  }

  async getmodPartyObject(): Promise<void> {
    const accept = async (_: PartySaveRequest[], { owner }: SyncState): Promise<void> => {
      // A master that is under way was asked for before. What colleagues have changed of these parties comes with it.
      if (owner === this.storage.owner) this.user.partiesSaved(await changedParties(this.storage));
    };
    if (await this.upload('partyMODData', { accept })) this.changeLocalPartyStorageData.next();
  }

  /** The check-outs go after the visits, and without them where none waits. */
  async getObject(): Promise<void> {
    const [visits, checkOuts, parties] = await Promise.all([
      this.queue('formData'),
      this.queue('CheckOutData'),
      this.queue('partyFormData'),
    ]);
    const free = visits.filter(visit => !isFor(visit, parties));
    const waits = countWaiting('formData', free);
    if (!(waits ? await this.upload('formData') : visits.length || checkOuts.length)) return;
    await this.getCheckOutObject();
    const known = refused(visits);
    const left = refused(await this.queue('formData'));
    // The party of a refused visit may be gone from the service: only who has its list can add it again.
    if (left.some(visit => !known.includes(visit))) await this.renew('PARTYLIST');
  }

  getRetailObject = (): Promise<boolean> =>
    this.upload('vts_kotretail', {
      accept: async (rows, { owner }) => {
        const taken = (rows as PosQueueEntry[]).filter(({ STATUS }) => STATUS !== 'ERROR');
        if (owner !== this.storage.owner) return;
        for (const key of ['POSGENTBLLIST', 'PRODUCTLIST']) this.newest.set(key, ++this.questions);
        await inTurn(() =>
          bookHere(
            this.storage,
            taken.flatMap(({ data }) => data ?? []),
          ),
        ).catch(ignoreFull);
      },
    });
  getBeatObject = (): Promise<boolean> => this.upload('vts_beatplan');

  /** A queued visit carries its check-out itself; the check-outs of visits that the service holds are sent here. */
  async getCheckOutObject(): Promise<void> {
    const { sync } = this;
    const visits: CheckOutEntry[] = await this.queue('formData');
    const list = await this.updateList('CheckOutData', entries => [
      ...visits.filter(({ COUTDEVDT }) => COUTDEVDT),
      ...entries.filter(isHeld),
    ]);
    sync.queues.CheckOutData = list;
    if (!list.some(isHeld) || (await this.upload('CheckOutData'))) {
      await this.renew('ATTENDANCE', 'OnlineCheckOutData');
    }
  }

  /** Uploads one queue. Tells whether the service took it and its user is still the present one. */
  private async upload<Key extends QueueKey>(key: Key, steps: UploadSteps = {}): Promise<boolean> {
    const { sync } = this;
    if (sync.stage[key]) return false;
    sync.stage[key] = 'SENDING';
    try {
      const rows = await this.sendQueue(key, sync, { ...steps, after: await this.partiesLeft(key) });
      steps.next?.();
      if (!rows) return false;
      const left = sync.queues[key];
      sync.stage[key] = 'ANSWERED';
      sync.queues[key] = rows as SyncState['queues'][Key];
      await pause(uploads[key].shown);
      sync.queues[key] = left;
      return sync.owner === this.storage.owner;
    } finally {
      sync.stage[key] = undefined;
    }
  }

  /**
   * All that is recorded holds its party by the name, and a new one may get another name as it goes up. So it goes first;
   * what is left here was refused, or didn't arrive.
   */
  private async partiesLeft(key: QueueKey): Promise<PartySaveRequest[]> {
    // The service has the visits that these check-outs close.
    if (key === 'partyFormData' || key === 'CheckOutData') return [];
    const startsAlone = key === 'vts_kotretail' || key === 'vts_beatplan';
    if (startsAlone && (await this.queue('partyFormData')).length) await this.getPartyObject();
    return this.queue('partyFormData');
  }

  /** What the service accepted leaves the queue, even when the rest fails. Hands back its rows when all of it went. */
  private async sendQueue<Key extends QueueKey>(key: Key, sync: SyncState, { again, accept, after = [] }: UploadSteps) {
    const upload = uploads[key];
    const held = await this.queue(key);
    const queue = held.filter(entry => !isFor(entry, after));
    if (queue.length < held.length) this.user.showtoast(`${upload.name} of new parties wait until those are uploaded.`);
    const answered: Outcome<StoredLists[Key]>[] = [];
    const rows: QueueEntry[] = [];
    const messages: string[] = [];
    let answer: UploadAnswer | undefined;
    const parts = [...portions(upload.sends ? queue.filter(upload.sends) : queue)];
    for (const sent of parts) {
      answer = await this.send(key, sent, sync);
      if (!answer) break;
      const own = answer.response ?? answer.DATA ?? [];
      answered.push(...outcomes(sent, own, upload));
      rows.push(...own);
      messages.push(answer.message ?? '');
      const others = await again?.(sent, own, sync);
      if (others?.length) parts.push(others as typeof sent);
    }
    if (answered.length) {
      await accept?.(rows, sync);
      const left = await this.updateList(key, list => whatStays(list, answered), sync.owner);
      sync.queues[key] = left as SyncState['queues'][Key];
      this.uploaded.next(key);
    }
    if (!answer) return undefined;
    this.user.showtoast(report(upload, answered, messages));
    return rows.length || upload.whole ? rows : undefined;
  }

  /** The answer to a success. Anything else is told to the user. */
  private async send(key: QueueKey, sent: QueueEntry[], sync: SyncState): Promise<UploadAnswer | undefined> {
    const { send, failed } = uploads[key];
    const visible = await this.getGentbl('CHECKIN VISIBLE ONOFF');
    // The rest of a queue never goes out in the name of whoever logged in meanwhile.
    if (sync.owner !== this.storage.owner) return undefined;
    const data = JSON.stringify(sent.map(entry => asSent(entry, this.user.varParam)));
    const answer = await firstValueFrom(send(this.user, data, visible)).catch(() => undefined);
    if ((answer?.status ?? answer?.STATUS)?.toLowerCase() === 'success') return answer;
    if (answer) {
      this.refuse(answer);
      for (const entry of sync.queues[key]) entry.STATUS = 'ERROR';
      if (key === 'partyFormData') await this.markRefused(sent, answer, sync);
    } else if (failed) this.user.showtoast(failed);
    // Several queues may have failed, and one Retry sends them all.
    else
      this.user.internetchecker(() => (key === 'vts_beatplan' ? this.getBeatObject() : this.uploadVisits()), 'ACTION');
    return undefined;
  }

  /** One wrong party may keep all of them out: each can be corrected then, and tells why. */
  private async markRefused(sent: QueueEntry[], { message, MESSAGE = message }: UploadAnswer, sync: SyncState) {
    const marked = sent.map(entry => ({
      sent: entry,
      left: { ...entry, STATUS: 'ERROR', ...(MESSAGE && { MESSAGE }) },
    }));
    sync.queues.partyFormData = await this.updateList('partyFormData', list => whatStays(list, marked), sync.owner);
  }

  private refuse({ query_msg, message, MESSAGE }: UploadAnswer): void {
    const reason = message ?? MESSAGE;
    if (query_msg) void this.user.showAlert('', query_msg);
    else if (reason) this.user.showtoast(reason);
  }

  /** Downloads what an upload has changed on the service, each list only where the one before came. */
  async renew(...keys: string[]): Promise<void> {
    const { masters, owner } = this.sync;
    for (const row of keys.flatMap(key => masters.filter(master => master.key === key))) {
      const stored = await this.fetch(row, owner);
      if (!stored) return;
      mark(row, stored);
    }
  }

  /** The service's list of open visits names them now. One that was checked out meanwhile has to be sent again. */
  private async forget(visits: VisitQueueEntry[]): Promise<void> {
    const numbers = new Set(visits.map(({ SNO_LOCAL }) => SNO_LOCAL));
    await this.updateList('formData', list => list.filter(row => !isUploaded(row) || !numbers.has(row.SNO_LOCAL)));
    await this.showQueue(this.sync, 'formData');
  }

  /** Downloads one master list. The count tells what the device holds, also where nothing came. */
  async download(row: MasterRow): Promise<void> {
    row.calling = 'NO';
    row.status = false;
    try {
      const stored = await this.fetch(row, this.sync.owner);
      if (stored) mark(row, stored);
    } finally {
      row.calling = 'YES';
    }
  }

  /** What is stored of the answer. Without the expected list the stored one stays, and nothing is handed back. */
  private async fetch(master: Master, owner: string): Promise<unknown> {
    const uploaded = master.key === 'OnlineCheckOutData' ? (await this.queue('formData')).filter(isUploaded) : [];
    const asked = await master.newer?.(this.storage);
    const question = ++this.questions;
    const answer = await firstValueFrom(master.ask(this.user) as Observable<AnyRow>).catch(() => undefined);
    const value = listed(master, answer);
    // Whoever logged in meanwhile must not get another company's list.
    if (!value || owner !== this.storage.owner || !(master.state || master.expected(value as never))) return null;
    const isOld = question < (this.newest.get(master.key) ?? 0);
    // The answer that is newer marks the list. After an upload it has yet to come, and may fail.
    if (isOld && (await this.storage.has(master.key))) return null;
    if (master.filled && !(value as unknown[]).length) return (await this.storage.get(master.key)) ?? value;
    this.newest.set(master.key, question);
    await inTurn(async () => {
      const newer = [asked, await master.newer?.(this.storage)];
      const list = newer.reduce<unknown>((held, add) => add?.(held as never) ?? held, value);
      if (owner === this.storage.owner) await this.storage.set(master.key, list);
    });
    await master.use?.(this.user, value as never);
    if (uploaded.length) await this.forget(uploaded);
    return value;
  }
}

/** What is asked for of an answer. The service's null is an empty list, also within it. */
function listed({ part, rows, expected }: Master, answer?: AnyRow): unknown {
  const sent: unknown = part ? answer?.[part] : answer;
  if (sent === null && expected([] as never)) return [];
  return rows && answer?.[rows] === null ? { ...answer, [rows]: [] } : sent;
}

/** A full device can't add to its lists, which come anew; what was uploaded must leave it all the same. */
function ignoreFull(failure: unknown): void {
  if (!(failure instanceof StorageFailure)) throw failure;
}

const isUploaded = ({ STATUS }: QueueEntry): boolean => STATUS === 'SUCCESS';
const refused = (visits: VisitQueueEntry[]): unknown[] =>
  visits.filter(({ STATUS }) => STATUS === 'ERROR').map(({ SNO_LOCAL }) => SNO_LOCAL);

/** The mark and the count of a master list, by what is stored of it. */
function mark(row: MasterRow, stored: unknown): void {
  row.status = !!stored && row.expected(stored as never);
  if (!row.status) row.count = 0;
  else if (Array.isArray(stored)) row.count = stored.length;
  else row.count = row.rows ? ((stored as Record<string, unknown[] | undefined>)[row.rows]?.length ?? 0) : 1;
}
