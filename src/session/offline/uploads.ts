import { Observable } from 'rxjs';
import { pairs, stamp } from '../../platform/form';
import { isSameText } from '../party-row';
import { QueueKey } from '../storage';
import { GentblRow } from '../rows';
import { UserService } from '../user/user.service';
import { CheckOutEntry, PartySaveRequest, QueueEntry, SavedPartyRow, VisitQueueEntry } from './entries';

export interface UploadAnswer {
  status?: string;
  STATUS?: string;
  message?: string;
  MESSAGE?: string;
  query_msg?: string;
  response?: QueueEntry[] | null;
  DATA?: QueueEntry[] | null;
}

type RowOf = (rows: QueueEntry[], entry: QueueEntry, place: number) => QueueEntry | undefined;

interface Upload {
  /** Selects the entries to send. Without it, all are sent. */
  sends?(entry: QueueEntry): boolean;
  /** Selects the entries that the device still needs after their upload. */
  keeps?(entry: QueueEntry): boolean;
  /** `data` is the list of entries as JSON. */
  send(user: UserService, data: string, visible: GentblRow[]): Observable<UploadAnswer>;
  /** Finds the row of the response that belongs to an entry. */
  rowOf: RowOf;
  /** Whether entries without a row in a successful response are accepted. Otherwise they stay in the queue. */
  whole?: boolean;
  /** The name of the entries in messages. */
  name: string;
  /** The message when all entries were accepted. Without it, the server's message is shown. */
  saved?: string;
  /** The message when the server can't be reached. Without it, the network banner is shown. */
  failed?: string;
  /** How long the rows of the response are shown, in milliseconds. */
  shown: number;
}

/** Whether the server already has the visit that a check-out closes. */
export const isHeld = ({ SNO, SNO_LOCAL }: CheckOutEntry): boolean => !!SNO && !SNO_LOCAL;

const samePlace: RowOf = (rows, _, place) => rows[place];

/** Prefers the row with the entry's index, because several parties may have the same name. */
const sameParty =
  (column: 'party' | 'OLD_PARTY'): RowOf =>
  (rows, { party }, place) =>
    [rows[place], ...rows].find(row => row && isSameText(row[column], party));

/** A field is shown unless the settings hide it: it is "Y" if there is no row for it, or only an error. */
const isVisible = (rows: GentblRow[], name: string): string => rows.find(row => row.NAME === name)?.PRODISC ?? 'Y';

export const uploads: Record<QueueKey, Upload> = {
  partyFormData: {
    name: 'Parties',
    send: (user, data) =>
      user.p_service('acsmaster_wbdlr_offline.php', pairs({ data, ALLOW_YN: user.allowed_partyphno })),
    rowOf: sameParty('OLD_PARTY'),
    saved: 'Saved successfully',
    shown: 2000,
  },
  formData: {
    name: 'Check-Ins',
    sends: ({ STATUS }) => STATUS !== 'SUCCESS',
    // Until an open visit is on the server's list, the check-out page finds it in this queue.
    keeps: entry => !entry['COUTDEVDT'] && entry['FOLLOWACTION'] !== 'ON LEAVE',
    send: (user, data) => user.saveVisit_offline(user.getvarParam() + visitPairs(user, data)),
    rowOf: (rows, { SNO_LOCAL }) => rows.find(row => String(row['SNO_LOCAL']) === String(SNO_LOCAL)),
    failed: 'Unable to Save Check-ins.',
    shown: 1000,
  },
  CheckOutData: {
    name: 'Check-Outs',
    sends: isHeld,
    send: (user, data, visible) => user.p_service('checkout_offline.php', checkOutPairs(user, data, visible) + stamp()),
    rowOf: (rows, { SNO }) => rows.find(row => String(row['SNO']) === String(SNO)),
    whole: true,
    shown: 0,
  },
  partyMODData: {
    name: 'Party changes',
    send: (user, data) => user.p_service('acs_modification_offline.php', pairs({ data })),
    rowOf: sameParty('party'),
    whole: true,
    saved: 'Updated successfully',
    shown: 2000,
  },
  vts_kotretail: {
    name: 'Orders',
    send: (user, data) => user.k_pos_offline(pairs({ data })),
    rowOf: samePlace,
    saved: 'Saved Successfully',
    failed: 'Some error occurred in service',
    shown: 1000,
  },
  vts_beatplan: {
    name: 'Beat plans',
    send: (user, data) => user.p_service('beatplan_offline.php', pairs({ data, mode: 'SAVE' })),
    rowOf: samePlace,
    saved: 'Saved successfully',
    shown: 1000,
  },
};

function visitPairs(user: UserService, data: string): string {
  return pairs({
    COMPNM: user.varComp,
    LLUSR: user.varUsr,
    OPT: 'Y',
    data,
    PKGMODE: 'REGULAR',
    shwproduct: user.shwproduct ?? '',
    shwfollowdt: user.shwfollowdt ?? '',
    shwfollowaction: user.shwfollowaction ?? '',
    shwpayment: user.shwpymt ?? '',
    shwamount: user.shwamt ?? '',
  });
}

function checkOutPairs(user: UserService, data: string, visible: GentblRow[]): string {
  return pairs({
    vis_followaction: isVisible(visible, 'FOLLOW ACTION'),
    vis_followdt: isVisible(visible, 'FOLLOW DT'),
    LLUSR: user.varUsr,
    COMPNM: user.varComp,
    data,
    typ: 'CHECKOUT',
  });
}

/** Splits a queue into requests of half a megabyte, which get through a weak network one by one. */
export function* portions<T>(entries: T[], size = 500_000): Generator<T[]> {
  let portion: T[] = [];
  let room = size;
  for (const entry of entries) {
    const length = JSON.stringify(entry).length;
    if (portion.length && length > room) {
      yield portion;
      portion = [];
      room = size;
    }
    portion.push(entry);
    room -= length;
  }
  if (portion.length) yield portion;
}

/** An entry as it was sent, and what is `left` of it in the queue: nothing if it was accepted and isn't needed. */
export interface Outcome<T> {
  sent: T;
  left?: T;
}

export function outcomes<T extends QueueEntry>(sent: T[], rows: QueueEntry[], upload: Upload): Outcome<T>[] {
  return sent.map((entry, place) => {
    const row = upload.rowOf(rows, entry, place);
    if (row ? row.STATUS !== 'ERROR' : upload.whole) {
      return upload.keeps?.(entry) ? { sent: entry, left: { ...unmarked(entry), STATUS: 'SUCCESS' } } : { sent: entry };
    }
    const MESSAGE = row?.MESSAGE;
    return { sent: entry, left: row ? { ...entry, STATUS: 'ERROR', ...(MESSAGE ? { MESSAGE } : {}) } : entry };
  });
}

/** Removes what the response to an earlier upload said about the entry. */
export function unmarked<Entry extends QueueEntry>(entry: Entry): Entry {
  const bare = { ...entry };
  delete bare.STATUS;
  delete bare.MESSAGE;
  return bare;
}

/**
 * Prepares an entry for its upload: without the result of an earlier one, and with the current connection data, because
 * those of the day when it was recorded may have expired.
 */
export function asSent(entry: QueueEntry, connection: string): QueueEntry {
  return 'CONN' in entry ? { ...unmarked(entry), CONN: connection } : unmarked(entry);
}

/** The message after a successful upload, for all of its requests together. */
export function report(upload: Upload, answered: Outcome<QueueEntry>[], messages: string[]): string {
  const refused = answered.filter(({ left }) => left && left.STATUS !== 'SUCCESS').length;
  if (!refused && (upload.saved || messages.length < 2)) return upload.saved ?? messages[0] ?? '';
  const saved = `${upload.name}: ${answered.length - refused} saved`;
  return refused ? `${saved}, ${refused} refused` : saved;
}

/** Returns the queue after an upload. Entries that the user added or changed during the upload stay as they are. */
export function whatStays<T>(queue: T[], answered: Outcome<T>[]): T[] {
  const open = [...answered];
  return queue.flatMap(entry => {
    const place = open.findIndex(({ sent }) => isSame(sent, entry));
    if (place < 0) return [entry];
    const [{ left }] = open.splice(place, 1);
    return left ? [left] : [];
  });
}

/** Compares two entries by their values. Comparing them as JSON would copy their photos. */
function isSame(one: unknown, other: unknown): boolean {
  if (one === other || !(one instanceof Object) || !(other instanceof Object)) return one === other;
  const mine = Object.entries(one);
  return (
    mine.length === Object.keys(other).length &&
    mine.every(([key, value]) => isSame(value, (other as Record<string, unknown>)[key]))
  );
}

/** Gives the visits of new parties the party's name from the server, and keeps the recorded one in `OLD_PARTY`. */
export function withServerNames(visits: VisitQueueEntry[], saved: SavedPartyRow[]): VisitQueueEntry[] {
  return visits.map(visit => {
    const row = saved.find(({ PARTY, OLD_PARTY }) => PARTY && OLD_PARTY && isSameText(OLD_PARTY, visit.PARTY));
    return row ? { ...visit, OLD_PARTY: visit.PARTY, PARTY: row.PARTY } : visit;
  });
}

/** Whether this is the action of a working day or a leave, and not of a visit, which has a check-out of its own. */
export const isOfDay = (action: unknown): boolean => ['ATTENDANCE', 'ON LEAVE'].includes(String(action));

/**
 * Whether an entry belongs to one of these new parties. Those have no `partycode`: an entry with one belongs to an
 * older party of the same name.
 */
export function isFor(entry: QueueEntry, parties: PartySaveRequest[]): boolean {
  const { data, party, PARTY: name = party, partycode, FOLLOWACTION } = entry;
  if (Array.isArray(data)) return (data as QueueEntry[]).some(bill => isFor(bill, parties));
  // The server accepts a working day or a leave even if it doesn't have the party.
  if (!name || partycode || isOfDay(FOLLOWACTION)) return false;
  return parties.some(made => isSameText(made.party, name));
}

/** Gives the changes, beats and bills of new parties the party's name from the server. */
export const underServerNames = <Entry extends QueueEntry>(entries: Entry[], saved: SavedPartyRow[]): Entry[] =>
  entries.map(entry => {
    // An entry with a `partycode` belongs to an older party with the same name.
    const isNew = !entry['partycode'];
    const row = saved.find(
      ({ PARTY, OLD_PARTY }) => isNew && PARTY && OLD_PARTY && isSameText(OLD_PARTY, entry['party']),
    );
    const bills = Array.isArray(entry['data']) && { data: underServerNames(entry['data'] as QueueEntry[], saved) };
    return { ...entry, ...(row && { party: row.PARTY }), ...bills };
  });
