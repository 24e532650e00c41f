import type { AnyRow, Columns } from './common';
import type { VisitRow } from './visits';

/** How many entries a user has in the analysed period. */
export interface AnalysisUserRow {
  FDO: string;
  CNT: number | string;
}

/** How many entries a user has on one day. `FMTDT` is the day in the format of the entries' `DT`. */
export interface AnalysisDateRow extends AnalysisUserRow {
  FMTDT: string;
}

export interface AnalysisReply {
  STATUS?: string;
  USRWISECOUNT?: AnalysisUserRow[];
  DATEUSRWISECOUNT?: AnalysisDateRow[];
  VISITS?: VisitRow[];
}

/**
 * An entry on the map of a day. `DIST_MTR` is the distance from the previous entry in metres; the `MANUAL_` columns are
 * what a manager entered instead, in kilometres.
 */
export type MapRow = Omit<VisitRow, 'DIST_MTR' | 'MANUAL_DISTANCE' | 'MANUAL_TOTAL_KM'> & {
  DIST_MTR?: number | string | null;
  MANUAL_DISTANCE?: number | string | null;
  MANUAL_TOTAL_KM?: number | string | null;
  /** The distance from the previous entry as shown, in kilometres with the unit. May be 0 if there was none. */
  DX_DISTANCE?: string | 0;
  DX_DISTANCEVAL?: number | '';
  DX_TIMEVAL?: number;
  DX_DISTANCE_NUM?: string;
  KM_DIFF?: string;
  CHK?: boolean;
  showloading?: 'YES' | 'NO';
};

export interface PerformanceTaskRow extends VisitRow {
  NAR?: string | null;
  NAME?: string | null;
}

export interface PerformanceReply {
  ON_TIME?: { CNT: number | string }[];
  NOT_ON_TIME?: { CNT: number | string }[];
  GRAPH_DATA?: PerformanceTaskRow[];
  PIE_GRAPH_DATA?: { RS: string; CNT: number | string }[];
}

export interface DayCountRow {
  DATE: string;
  DAY: string;
  CALLS: number | string;
}

/** A working day of a user, as the attendance lists show it. */
export type AttendanceDayRow = VisitRow & {
  DATE: string;
  DT1?: string;
  LATLONG_DIFFMTR?: string | number | null;
  CHECKOUT_DIFFMTR?: string | number | null;
  NO_OF_CALLS?: number | string | null;
  /** In kilometres, with the unit. */
  TOTAL_DISTANCE?: string | null;
  DISTANCE_AMT?: number | string | null;
  METER_RS?: number | string | null;
  CAL_DISTANCE?: number | string | null;
  SHWIN?: string;
  SHWOUT?: string;
};

export interface CollectionReply {
  VISITS?: CollectionRow[];
  EXPENSE?: { CTG: string; AMT: number | string }[];
  EXPENSE_SUM?: number | string;
  COLLECTION?: { PARTY: string; REMARK_TO: string; AMT: number | string }[];
  COLLECTION_SUM?: number | string;
}

export type CollectionRow = Columns<'DT' | 'PARTY' | 'PAYMENT' | 'RECEIPT_NO' | 'RECEIPT_TYPE'> & {
  AMT?: string | number | null;
};

export interface BaseLocationReply {
  STATUS?: string;
  MESSAGE?: string;
  DATA?: VisitRow[];
  LOC?: string;
}

/** A visit in the daily reports, where `DIST_MTR` is in kilometres. */
export type ReportVisitRow = Omit<VisitRow, 'DIST_MTR'> &
  Columns<'DEVICEDT' | 'MACHINE_NO' | 'MACHINE_CODE' | 'RECEIPT_NO' | 'RECEIPT_TYPE'> & {
    DIST_MTR?: number | string | null;
    DISTANCE_AMT?: number | string | null;
  };

export interface ReportDayBlock {
  DT: string;
  DETAILS: ReportVisitRow[];
  EXPENSES?: { CTG: string; AMT: number | string }[] | null;
}

export interface ReportUserBlock {
  USR: string;
  USRDET: ReportDayBlock[];
}

/** Administrators get the users in groups: each sub-admin with the team. */
export interface ReportGroup {
  USERS: ReportUserBlock[];
}

export interface ReportReply<T = AnyRow> {
  DATA?: T[];
}
