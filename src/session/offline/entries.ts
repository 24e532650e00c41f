import { BeatRow, GentblGroup, GentblRow, PartyRow, StationRow } from '../rows';

/**
 * An entry of a queue, or the server's response to one. Entries have more fields, which the pages that record them add:
 * these types name only those that the uploads and the Sync Data page use.
 */
export interface QueueEntry {
  /**
   * "ERROR" if the server refused the entry; `MESSAGE` says why. "SUCCESS" if the server has the entry but the device
   * still needs it. Neither field is uploaded.
   */
  STATUS?: string;
  MESSAGE?: string;
  [key: string]: unknown;
}

export interface VisitQueueEntry extends QueueEntry {
  PARTY?: string;
  /** The name under which a new party was recorded. `PARTY` is then the server's name for it, maybe the same. */
  OLD_PARTY?: string;
  /** The visit's number until the server assigns one. */
  SNO_LOCAL?: number;
  /** Set once the visit was checked out on this device. */
  COUTDEVDT?: string;
  FOLLOWDT?: string;
}

/**
 * A check-out. `SNO` is the number of a visit that the server has. A queued visit has an `SNO_LOCAL` instead, and is
 * uploaded together with its check-out.
 */
export interface CheckOutEntry extends VisitQueueEntry {
  SNO?: string;
}

export interface PartySaveRequest extends QueueEntry {
  party?: string;
  phone?: string | number;
  latitude?: string | number | null;
  longitude?: string | number | null;
}

/** The server's response to a new party. */
export interface SavedPartyRow extends QueueEntry {
  PARTY?: string;
  OLD_PARTY?: string;
  PHONE?: string;
  PARTYEXISTS?: 'YES' | 'NO';
}

/** A line of a bill as it is sent. */
export interface PosBillItem {
  [key: string]: unknown;
  icode?: string | null;
  name?: string | null;
  rate?: string | number | null;
  qnty?: string | number | null;
  amt?: string | number | null;
  /** The amount including taxes. */
  amta?: string | number | null;
  ctg?: string | null;
  regrem?: string | null;
  /** The rate of one unit including taxes, if the product's rate includes them. */
  szqty2?: string | number | null;
}

export interface PosBill extends QueueEntry {
  deptcode?: string;
  party?: string;
  dt?: string;
  blamt?: string | number | null;
  calledfrom?: string;
  /** The beat row from which the order was started. */
  beat_sno?: string;
  /** When the bill was saved. */
  dttm?: string;
  i_data?: PosBillItem[];
  b_data?: { [key: string]: unknown; grand?: string }[];
  /** The bill's number on this device. It stays the same when the bill is saved again. */
  SNO_LOCAL?: number;
  /** Identifies a bill that is saved or sent again: two devices of one user may give the same `SNO_LOCAL`. */
  SAVE_KEY?: string;
  expand?: boolean;
}

/** A queued bill, with the parameters that `k_pos` sends beside it. */
export interface PosQueueEntry extends QueueEntry {
  pymt?: string;
  type?: string;
  data: PosBill[];
  chk?: string;
  listlen?: number;
  sno?: string | number;
}

export interface BeatPlanRequest extends QueueEntry {
  bname?: string;
  party?: string;
  usr?: string;
  day?: string;
  visitday?: string | number;
}

/** The lists that pages change on the device, by their storage key: first the queues, then the downloaded lists. */
export interface StoredLists {
  formData: VisitQueueEntry;
  partyFormData: PartySaveRequest;
  partyMODData: PartySaveRequest;
  CheckOutData: CheckOutEntry;
  vts_kotretail: PosQueueEntry;
  vts_beatplan: BeatPlanRequest;
  PARTYLIST: PartyRow;
  BEATVISIT: BeatRow;
  STATIONSTATELIST: StationRow;
  GENTBL: GentblGroup;
  GENTBL_ONLINE: GentblRow;
}
