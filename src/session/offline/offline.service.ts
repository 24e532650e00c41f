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

/** A master list on the Sync Data page. `calling` is "NO" during a download and "YES" after it. */
export interface MasterRow extends Master {
  count: number;
  status: boolean;
  calling: '' | 'NO' | 'YES';
}

/** The data of one user on the Sync Data page. */
class SyncState {
  /** The entries of each queue. After an upload, the rows of the server's response are shown here for a moment. */
  readonly queues: { [Key in QueueKey]: StoredLists[Key][] } = {
    formData: [],
    partyFormData: [],
    partyMODData: [],
    CheckOutData: [],
    vts_kotretail: [],
    vts_beatplan: [],
  };
  /** The stage of each running upload. Until it is over, the queue isn't sent again. */
  readonly stage: { [Key in QueueKey]?: 'SENDING' | 'ANSWERED' } = {};
  /** The running upload of new parties. Uploads of orders and beat plans wait for it. */
  parties?: Promise<void>;
  readonly masters = masters.map((master): MasterRow => ({ ...master, count: 0, status: false, calling: '' }));

  constructor(readonly owner: string) {}
}

interface UploadSteps {
  /** New parties that the server doesn't have yet. Their entries aren't sent. */
  after?: PartySaveRequest[];
  /** Returns parties to send again under a new name, because the server took them for existing ones. */
  again?(sent: QueueEntry[], rows: QueueEntry[], sync: SyncState): Promise<QueueEntry[]>;
  /** Called with the rows of the response, before accepted entries leave the queue. */
  accept?(rows: QueueEntry[], sync: SyncState): Promise<void>;
  /** Called when sending is over, even after a failure. It doesn't wait until the response has been shown. */
  next?(): void;
}

/** Counts the entries that the server doesn't have. Check-outs that are uploaded with their visit don't count. */
export const countWaiting = (key: QueueKey, entries: QueueEntry[]): number =>
  entries.filter(entry => entry.STATUS !== 'SUCCESS' && (key !== 'CheckOutData' || isHeld(entry))).length;

const pause = (milliseconds: number): Promise<void> => new Promise(done => setTimeout(done, milliseconds));

/** Stores and uploads what the user records offline, and downloads the lists that offline work needs. */
@Injectable({ providedIn: 'root' })
export class OfflineService {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);

  /** `load` replaces it if the user has changed, so that a late response for the previous one isn't shown. */
  sync = new SyncState('');
  /** Emits when the server has accepted new or changed parties, so that the master lists should be downloaded again. */
  readonly changeLocalPartyStorageData = new Subject<void>();
  /** Emits a queue when entries have left it, and when the lists that contain them were downloaded again. */
  readonly uploaded = new Subject<QueueKey>();

  private questions = 0;
  /** For each list, the number of the latest request that it reflects. Responses to earlier requests are outdated. */
  private readonly newest = new Map<string, number>();

  /** Changes a stored list. Always use this method: it runs changes one at a time, so that none overwrites another. */
  updateList<Key extends keyof StoredLists>(
    key: Key,
    change: (list: StoredLists[Key][]) => StoredLists[Key][],
    owner = this.storage.owner,
  ): Promise<StoredLists[Key][]> {
    return inTurn(async () => {
      const place = await this.storage.placeOf(key, owner);
      const list = change((await this.storage.get(place)) ?? []);
      await this.storage.set(place, list);
      // Browsers may delete stored data when space runs out, unless the app asks them to keep it. Firefox then asks the
      // user, so this happens only with a queue's first entry.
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

  /** Reads the queues and the master lists from the storage for the Sync Data page. */
  async load(): Promise<void> {
    if (this.sync.owner !== this.storage.owner) this.sync = new SyncState(this.storage.owner);
    const { sync } = this;
    await Promise.all(queueKeys.map(key => this.showQueue(sync, key)));
    await Promise.all(sync.masters.map(async row => mark(row, await this.storage.get(row.key))));
  }

  /** Runs `load` again if the company got another database while the page was open, which renames the owner. */
  async catchUp(): Promise<void> {
    if (this.sync.owner !== this.storage.owner) await this.load();
  }

  private async showQueue<Key extends QueueKey>(sync: SyncState, key: Key): Promise<void> {
    const stored = await this.storage.get<StoredLists[Key][]>(await this.storage.placeOf(key, sync.owner));
    if (sync.stage[key] !== 'ANSWERED') sync.queues[key] = (stored ?? []) as SyncState['queues'][Key];
  }

  /**
   * Uploads new parties, visits and check-outs in this order, since each may need the one before. Changes may belong to
   * new parties: if there are any, the changes are uploaded after them.
   */
  async uploadVisits(): Promise<void> {
    const [parties, changes] = await Promise.all([this.queue('partyFormData'), this.queue('partyMODData')]);
    if (changes.length && !parties.length) void this.getmodPartyObject();
    await (parties.length ? this.getPartyObject() : this.getObject());
  }

  /** Uploads new parties, and then visits and changes, which may need the names that the server gave the parties. */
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
      // This also runs if the parties were refused, because visits of other parties don't depend on them.
      next: () => void pause(500).then(() => this.followParties(sync)),
    });
    if (saved) this.changeLocalPartyStorageData.next();
  }

  private async followParties({ owner }: SyncState): Promise<void> {
    if (owner === this.storage.owner && navigator.onLine) {
      await Promise.all([this.getmodPartyObject(), this.getObject()]);
    }
  }

  /** Gives the other queued entries of these parties the names that the server gave the parties. */
  private async takeNames(rows: SavedPartyRow[], { owner, queues }: SyncState): Promise<void> {
    queues.formData = await this.updateList('formData', visits => withServerNames(visits, rows), owner);
    queues.partyMODData = await this.updateList('partyMODData', list => underServerNames(list, rows), owner);
    if (rows.every(({ PARTY, OLD_PARTY }) => PARTY === OLD_PARTY)) return;
    queues.vts_kotretail = await this.updateList('vts_kotretail', list => underServerNames(list, rows), owner);
    queues.vts_beatplan = await this.updateList('vts_beatplan', list => underServerNames(list, rows), owner);
  }

  /**
   * Adds uploaded parties to the party master: they leave the queue now, and users must find them before the next
   * download. A download that is already running doesn't contain them, so `partiesSaved` adds them to its response.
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
      // A running download of the party master may lack these changes, so they are applied to its response. Only the
      // changed fields are replaced, because colleagues may have changed others.
      if (owner === this.storage.owner) this.user.partiesSaved(await changedParties(this.storage));
    };
    if (await this.upload('partyMODData', { accept })) this.changeLocalPartyStorageData.next();
  }

  /** Uploads the visits and then the check-outs, or only the check-outs if no visit can be sent. */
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
    // A visit may be refused because its party was deleted. With the new party list, the user can add the party again.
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

  /** Uploads the check-outs of visits that the server has. Those of queued visits are uploaded with the visit. */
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

  /** Uploads one queue. Returns whether the server accepted it and the same user is still logged in. */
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
   * Entries refer to their party by its name, which the server may change when a new party is uploaded. So new parties
   * are uploaded first. Returns those that were refused or didn't arrive.
   */
  private async partiesLeft(key: QueueKey): Promise<PartySaveRequest[]> {
    // The server already has the visits of these check-outs, and so their parties.
    if (key === 'partyFormData' || key === 'CheckOutData') return [];
    const startsAlone = key === 'vts_kotretail' || key === 'vts_beatplan';
    if (startsAlone && (await this.queue('partyFormData')).length) await this.getPartyObject();
    return this.queue('partyFormData');
  }

  /** Sends a queue. Accepted entries leave it even if the rest fails. Returns the response's rows if all were sent. */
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

  /** Sends entries. Returns a successful response; otherwise tells the user what went wrong. */
  private async send(key: QueueKey, sent: QueueEntry[], sync: SyncState): Promise<UploadAnswer | undefined> {
    const { send, failed } = uploads[key];
    const visible = await this.getGentbl('CHECKIN VISIBLE ONOFF');
    // If another user has logged in meanwhile, the rest of the queue must not be sent in their name.
    if (sync.owner !== this.storage.owner) return undefined;
    const data = JSON.stringify(sent.map(entry => asSent(entry, this.user.varParam)));
    const answer = await firstValueFrom(send(this.user, data, visible)).catch(() => undefined);
    if ((answer?.status ?? answer?.STATUS)?.toLowerCase() === 'success') return answer;
    if (answer) {
      this.refuse(answer);
      for (const entry of sync.queues[key]) entry.STATUS = 'ERROR';
      if (key === 'partyFormData') await this.markRefused(sent, answer, sync);
    } else if (failed) this.user.showtoast(failed);
    // Several queues may have failed, so one Retry sends them all.
    else
      this.user.internetchecker(() => (key === 'vts_beatplan' ? this.getBeatObject() : this.uploadVisits()), 'ACTION');
    return undefined;
  }

  /**
   * Marks all sent parties as refused: the server refuses all if one is wrong, and the user must be able to correct it.
   */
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

  /** Downloads lists that an upload has changed on the server. Stops at the first one that fails. */
  async renew(...keys: string[]): Promise<void> {
    const { masters, owner } = this.sync;
    for (const row of keys.flatMap(key => masters.filter(master => master.key === key))) {
      const stored = await this.fetch(row, owner);
      if (!stored) return;
      mark(row, stored);
    }
  }

  /**
   * Removes uploaded visits from the queue when the server's list of open visits has come. Visits that were checked out
   * meanwhile stay, because they must be sent again.
   */
  private async forget(visits: VisitQueueEntry[]): Promise<void> {
    const numbers = new Set(visits.map(({ SNO_LOCAL }) => SNO_LOCAL));
    await this.updateList('formData', list => list.filter(row => !isUploaded(row) || !numbers.has(row.SNO_LOCAL)));
    await this.showQueue(this.sync, 'formData');
  }

  /** Downloads one master list. If that fails, the count still shows what is stored. */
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

  /** Downloads and stores a master list. Returns null if the response can't be used: the stored list stays. */
  private async fetch(master: Master, owner: string): Promise<unknown> {
    const uploaded = master.key === 'OnlineCheckOutData' ? (await this.queue('formData')).filter(isUploaded) : [];
    const asked = await master.newer?.(this.storage);
    const question = ++this.questions;
    const answer = await firstValueFrom(master.ask(this.user) as Observable<AnyRow>).catch(() => undefined);
    const value = listed(master, answer);
    // If another user has logged in meanwhile, they must not get this company's list.
    if (!value || owner !== this.storage.owner || !(master.state || master.expected(value as never))) return null;
    const isOld = question < (this.newest.get(master.key) ?? 0);
    // An outdated response is ignored. It is only used if nothing is stored, because the newer one may still fail.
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

/** Returns the requested part of a response. The server sends null for an empty list, also within a response. */
function listed({ part, rows, expected }: Master, answer?: AnyRow): unknown {
  const sent: unknown = part ? answer?.[part] : answer;
  if (sent === null && expected([] as never)) return [];
  return rows && answer?.[rows] === null ? { ...answer, [rows]: [] } : sent;
}

/**
 * Ignores a full storage when lists are updated after an upload: the lists will be downloaded again, and the uploaded
 * entries must leave the queue in any case.
 */
function ignoreFull(failure: unknown): void {
  if (!(failure instanceof StorageFailure)) throw failure;
}

const isUploaded = ({ STATUS }: QueueEntry): boolean => STATUS === 'SUCCESS';
const refused = (visits: VisitQueueEntry[]): unknown[] =>
  visits.filter(({ STATUS }) => STATUS === 'ERROR').map(({ SNO_LOCAL }) => SNO_LOCAL);

/** Sets the status and the count of a master list from what is stored. */
function mark(row: MasterRow, stored: unknown): void {
  row.status = !!stored && row.expected(stored as never);
  if (!row.status) row.count = 0;
  else if (Array.isArray(stored)) row.count = stored.length;
  else row.count = row.rows ? ((stored as Record<string, unknown[] | undefined>)[row.rows]?.length ?? 0) : 1;
}
