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
  /** Which entries are sent, when not all. */
  sends?(entry: QueueEntry): boolean;
  /** What the device needs beyond its upload. */
  keeps?(entry: QueueEntry): boolean;
  /** `data` is the list as JSON. */
  send(user: UserService, data: string, visible: GentblRow[]): Observable<UploadAnswer>;
  /** Finds the answer to one entry. */
  rowOf: RowOf;
  /** Whether a success without a row for an entry stands for that entry too; otherwise it stays queued. */
  whole?: boolean;
  /** What the entries are called where some were refused. */
  name: string;
  /** Said when all were accepted; otherwise the answer's own message. */
  saved?: string;
  /** Said when the service can't be reached; otherwise the network banner says it. */
  failed?: string;
  /** For how long the answer's rows are shown, in milliseconds. */
  shown: number;
}

/** Whether the service already holds the visit that a check-out closes. */
export const isHeld = ({ SNO, SNO_LOCAL }: CheckOutEntry): boolean => !!SNO && !SNO_LOCAL;

const samePlace: RowOf = (rows, _, place) => rows[place];

/** Several parties may have one name: then their answers stand in the order of the entries. */
const sameParty =
  (column: 'party' | 'OLD_PARTY'): RowOf =>
  (rows, { party }, place) =>
    [rows[place], ...rows].find(row => row && isSameText(row[column], party));

/** An error row, or no row at all, means that the field is on. */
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
    // An open visit must be found for its check-out until the service's list names it.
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

/** Lists of half a megabyte: a weak network brings them through one by one, and the page stays at hand meanwhile. */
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

/** An entry as it was sent, and what the answer leaves of it: nothing once it was accepted and nobody needs it. */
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

/** An entry without what an earlier answer said of it. */
export function unmarked<Entry extends QueueEntry>(entry: Entry): Entry {
  const bare = { ...entry };
  delete bare.STATUS;
  delete bare.MESSAGE;
  return bare;
}

/**
 * An entry as it is sent: what an earlier answer said of it is the device's own business, and its connection is the
 * present one, since that of the day when it was recorded may have ended.
 */
export function asSent(entry: QueueEntry, connection: string): QueueEntry {
  return 'CONN' in entry ? { ...unmarked(entry), CONN: connection } : unmarked(entry);
}

/** What the user hears of an upload that came through, in however many portions. */
export function report(upload: Upload, answered: Outcome<QueueEntry>[], messages: string[]): string {
  const refused = answered.filter(({ left }) => left && left.STATUS !== 'SUCCESS').length;
  if (!refused && (upload.saved || messages.length < 2)) return upload.saved ?? messages[0] ?? '';
  const saved = `${upload.name}: ${answered.length - refused} saved`;
  return refused ? `${saved}, ${refused} refused` : saved;
}

/** The queue after an upload: what the user added or changed since it was sent stays as it is. */
export function whatStays<T>(queue: T[], answered: Outcome<T>[]): T[] {
  const open = [...answered];
  return queue.flatMap(entry => {
    const place = open.findIndex(({ sent }) => isSame(sent, entry));
    if (place < 0) return [entry];
    const [{ left }] = open.splice(place, 1);
    return left ? [left] : [];
  });
}

/** Whether two entries hold the same. Their photos are compared, never written out. */
function isSame(one: unknown, other: unknown): boolean {
  if (one === other || !(one instanceof Object) || !(other instanceof Object)) return one === other;
  const mine = Object.entries(one);
  return (
    mine.length === Object.keys(other).length &&
    mine.every(([key, value]) => isSame(value, (other as Record<string, unknown>)[key]))
  );
}

/** Visits of new parties take the name that the service gave the party, and keep the recorded one beside it. */
export function withServerNames(visits: VisitQueueEntry[], saved: SavedPartyRow[]): VisitQueueEntry[] {
  return visits.map(visit => {
    const row = saved.find(({ PARTY, OLD_PARTY }) => PARTY && OLD_PARTY && isSameText(OLD_PARTY, visit.PARTY));
    return row ? { ...visit, OLD_PARTY: visit.PARTY, PARTY: row.PARTY } : visit;
  });
}

/** Whether a day or a leave is meant, and not a visit that could be checked out by itself. */
export const isOfDay = (action: unknown): boolean => ['ATTENDANCE', 'ON LEAVE'].includes(String(action));

/** Whether an entry is for one of these new parties. What has a number is of another one with that name. */
export function isFor(entry: QueueEntry, parties: PartySaveRequest[]): boolean {
  const { data, party, PARTY: name = party, partycode, FOLLOWACTION } = entry;
  if (Array.isArray(data)) return (data as QueueEntry[]).some(bill => isFor(bill, parties));
  // A working day and a leave need no party at the service.
  if (!name || partycode || isOfDay(FOLLOWACTION)) return false;
  return parties.some(made => isSameText(made.party, name));
}

/** The service knows a new party by the name that it gave: its changes, its beats and its bills must use that one. */
export const underServerNames = <Entry extends QueueEntry>(entries: Entry[], saved: SavedPartyRow[]): Entry[] =>
  entries.map(entry => {
    // What has a number is of another party with that name.
    const isNew = !entry['partycode'];
    const row = saved.find(
      ({ PARTY, OLD_PARTY }) => isNew && PARTY && OLD_PARTY && isSameText(OLD_PARTY, entry['party']),
    );
    const bills = Array.isArray(entry['data']) && { data: underServerNames(entry['data'] as QueueEntry[], saved) };
    return { ...entry, ...(row && { party: row.PARTY }), ...bills };
  });
