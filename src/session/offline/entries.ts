import { BeatRow, GentblGroup, GentblRow, PartyRow, StationRow } from '../rows';

/**
 * An entry of a queue, or the service's answer to one. It is sent whole: here stand only the fields that the uploads
 * and the Sync Data page touch; the pages that record entries know the rest.
 */
export interface QueueEntry {
  /**
   * "ERROR" marks what the service has refused, and `MESSAGE` says why. "SUCCESS" marks what it has taken and the device
   * still needs. None of it is sent.
   */
  STATUS?: string;
  MESSAGE?: string;
  [key: string]: unknown;
}

export interface VisitQueueEntry extends QueueEntry {
  PARTY?: string;
  /** The name under which the party was recorded, when the service gave it another one. */
  OLD_PARTY?: string;
  /** The moment of recording: the visit's number until the service gives one. */
  SNO_LOCAL?: number;
  /** Present once the visit was checked out on the device. */
  COUTDEVDT?: string;
  FOLLOWDT?: string;
}

/** A visit of the service has `SNO`; one that is still queued has `SNO_LOCAL` and travels with its own check-out. */
export interface CheckOutEntry extends VisitQueueEntry {
  SNO?: string;
}

export interface PartySaveRequest extends QueueEntry {
  party?: string;
  phone?: string | number;
  latitude?: string | number | null;
  longitude?: string | number | null;
}

/** How the service answers a new party. */
export interface SavedPartyRow extends QueueEntry {
  PARTY?: string;
  OLD_PARTY?: string;
  PHONE?: string;
  PARTYEXISTS?: 'YES' | 'NO';
}

/** A line of a bill as it is posted. */
export interface PosBillItem {
  [key: string]: unknown;
  icode?: string | null;
  name?: string | null;
  rate?: string | number | null;
  qnty?: string | number | null;
  amt?: string | number | null;
  /** The amount with its taxes. */
  amta?: string | number | null;
  ctg?: string | null;
  regrem?: string | null;
  /** The unit's rate with its taxes, where the rate includes them. */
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
  /** The moment of the save. */
  dttm?: string;
  i_data?: PosBillItem[];
  b_data?: { [key: string]: unknown; grand?: string }[];
  /** The bill's own number on this device: sent again, it replaces what came before. */
  SNO_LOCAL?: number;
  /** What the service knows the bill by: two tills of one user may have the same local number. */
  SAVE_KEY?: string;
  expand?: boolean;
}

/** One bill with what `k_pos` sends beside it. */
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

/** The lists that pages change on the device, by their key in the storage. The queues come first. */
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
