import { BeatRow, PartyRow } from '../rows';

/**
 * An entry of a queue, or the service's answer to one. It is sent whole: here stand only the fields that the uploads
 * and the Sync Data page touch; the pages that record entries know the rest.
 */
export interface QueueEntry {
  /** "ERROR" marks what the service has refused, and `MESSAGE` says why. Neither is sent. */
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

export interface PosBill extends QueueEntry {
  deptcode?: string;
  blamt?: string | number;
  i_data?: { name?: string; qnty?: string | number; amt?: string | number }[];
  expand?: boolean;
}

export interface PosQueueEntry extends QueueEntry {
  data: PosBill[];
}

export interface BeatPlanRequest extends QueueEntry {
  bname?: string;
  party?: string;
  usr?: string;
  day?: string;
  visitday?: string | number;
}

/** The lists that pages change on the device, by their key in the storage. The first six are the queues. */
export interface StoredLists {
  formData: VisitQueueEntry;
  partyFormData: PartySaveRequest;
  partyMODData: PartySaveRequest;
  CheckOutData: CheckOutEntry;
  vts_kotretail: PosQueueEntry;
  vts_beatplan: BeatPlanRequest;
  PARTYLIST: PartyRow;
  BEATVISIT: BeatRow;
}
