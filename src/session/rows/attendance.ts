import type { CheckOutEntry } from '../offline/entries';
import { SaveReply } from './common';
import { VisitRow } from './visits';

/** A visit without a check-out, with the party's position and the distance that is allowed from it. */
export type OpenVisitRow = VisitRow & {
  COMPNM?: string;
  PARTY_LAT?: string | number | null;
  PARTY_LONG?: string | number | null;
  ALLOWED_MTR?: string | number | null;
  ADD1?: string | null;
  /** Set once the visit was checked out on this device. */
  COUTDEVDT?: string;
};

export interface OpenVisitList {
  CNT?: number;
  SDT?: string;
  VDATA?: OpenVisitRow[] | null;
}

/** The start of a working day. It has an `SNO_LOCAL` while it is queued, and an `SNO` once the server has it. */
export type DayRecord = CheckOutEntry;

/**
 * The state of the user's working day. `status` is "Error" while a day is open, "Success" when one may start, and
 * "Error2" when none may start.
 */
export interface AttendanceState extends SaveReply {
  time?: string;
  datetime?: string;
  data?: DayRecord | null;
  DETAIL?: { TRANSPORT_MODE?: string; TRANSPORT_MODE_RS?: string | number };
}

/** The user's open visit, with the money collected and the orders taken during it. */
export interface CurrentPartyDetail {
  VISIT_DETAIL?: { PARTY?: string | null; DT?: string | null };
  COLLECTION_DETAIL?: { AMT?: string | number | null };
  ORDER_DETAIL?: { GRAND?: string | number | null }[];
}

/** The response to a check-out. A refusal that needs an explanation has `alert` and `alert_message`. */
export interface CheckOutReply extends SaveReply {
  DT?: string;
  sno?: string;
  alert?: string;
  alert_message?: string;
}
