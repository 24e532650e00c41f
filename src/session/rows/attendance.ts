import type { CheckOutEntry } from '../offline/entries';
import { SaveReply } from './common';
import { VisitRow } from './visits';

/** A visit without a check-out, as the service lists it; its party's position and limit stand with it. */
export type OpenVisitRow = VisitRow & {
  COMPNM?: string;
  PARTY_LAT?: string | number | null;
  PARTY_LONG?: string | number | null;
  ALLOWED_MTR?: string | number | null;
  ADD1?: string | null;
  /** Present once it was checked out on the device. */
  COUTDEVDT?: string;
};

export interface OpenVisitList {
  CNT?: number;
  SDT?: string;
  VDATA?: OpenVisitRow[] | null;
}

/** A day's start: still in the queue (`SNO_LOCAL`) or held by the service (`SNO`). */
export type DayRecord = CheckOutEntry;

/** How far the user's working day is: "Error" while one is open, "Success" when one may start, "Error2" when none may. */
export interface AttendanceState extends SaveReply {
  time?: string;
  datetime?: string;
  data?: DayRecord | null;
  DETAIL?: { TRANSPORT_MODE?: string; TRANSPORT_MODE_RS?: string | number };
}

/** The user's open visit, with what was collected and ordered on it. */
export interface CurrentPartyDetail {
  VISIT_DETAIL?: { PARTY?: string | null; DT?: string | null };
  COLLECTION_DETAIL?: { AMT?: string | number | null };
  ORDER_DETAIL?: { GRAND?: string | number | null }[];
}

/** How a check-out is answered. A refusal that needs explaining comes with `alert`. */
export interface CheckOutReply extends SaveReply {
  DT?: string;
  sno?: string;
  alert?: string;
  alert_message?: string;
}
