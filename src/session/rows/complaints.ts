import type { AnyRow, Columns, GentblRow, SaveReply } from './common';

// The company's own questions about a complaint

/** A question that the company added to its complaint forms: how it is answered, who sees it and who must answer it. */
export type ComplaintFieldRow = GentblRow &
  Columns<
    | 'INPUTTYPE'
    | 'LISTTYPE'
    | 'POPTYPE'
    | 'REQUIRED_FIELD'
    | 'OU_REQUIRED'
    | 'OU_DISABLE'
    | 'SHOW_FOR_BOTH'
    | 'CHECKONFIELD'
    | 'CCHECK'
    | 'HIDEME'
  > & {
    /** The answer in the open form. */
    FVALUE?: string | number | null;
    /** The answer that was stored when the form was opened. */
    loaded?: string | null;
  };

export interface ComplaintChoiceList {
  NAME: string;
  /** The list's heading. */
  PRODCONS?: string | null;
  DETAIL_LIST: GentblRow[];
}

/** The bill for a complaint's repair. Its amount is first proposed, then approved. */
export type ComplaintBillRow = Columns<'BILL_TYPE' | 'PARTS_USED' | 'AMT_PROPOSED' | 'PROPOSED_REM'>;

/**
 * A question that is asked for one main type of complaint. `DATA1` tells what the answer is: "C" a text, "D" a date,
 * "N" a number. `CHK` is "Y" if it is mandatory.
 */
export interface ComplaintSubfieldRow {
  SUBFLDNM: string;
  DATA1?: string | null;
  CHK?: string | null;
}

export interface ComplaintSubfieldValue {
  field: string;
  subfieldname: string;
  fieldval?: string;
  INTSNO: string;
}

// Projects

/** A milestone of a project, for the user who allocates it. Without a `COMPLAINT_NO` it isn't allocated yet. */
export type CheckProjectRow = Columns<'NAME' | 'CTYPE' | 'COMPLAINT_NO' | 'ALLOC_DATE' | 'TARGET_DATE'>;

/** The allocated milestones with their final numbers: colleagues may have taken those that the form proposed. */
export interface ProjectSaveReply extends SaveReply {
  sno?: string;
  indbl?: string;
  detail?: { NAME: string; PRODISC: string; CALLNO: string }[];
}

export type MilestoneRow = Columns<
  | 'SNO'
  | 'COMPLAINT_NO'
  | 'NAME'
  | 'ALLOCATE_TO'
  | 'P_USR'
  | 'DT'
  | 'ALLOC_DATE'
  | 'TARGET_DATE'
  | 'FOLLOWACTION'
  | 'FOLLOWUPDT'
  | 'FOLLOWDT'
  | 'REMARKS'
  | 'PARTY'
  | 'PHONE'
> & { DAYS?: number | null; OVERDAYS?: number | null };

export interface ProjectStatusGroup {
  SPROTYPE: string;
  CREATION_DATE: string;
  DATA?: MilestoneRow[] | null;
}

export type MilestoneHistoryRow = Columns<'DT' | 'ALLOCATE_TO' | 'FOLLOWACTION' | 'REMARKS'>;

export interface ProjectCountRow {
  PARTY: string | null;
  P_CNT: string | number;
  C_CNT: string | number;
}

// Checklists

/** A user to whom the current user may give tasks. `MAPPED_USER` names whom they are mapped to. */
export type ComplianceUserRow = Columns<'USR' | 'MAPPED_USER' | 'COMPANY'>;

/** A task of a checklist, which is due on one day of the week. */
export type ComplianceRow = Columns<
  | 'SNO'
  | 'ENTDAY'
  | 'BEATNM'
  | 'PARTYNM'
  | 'USERNM'
  | 'ORDER_BY'
  | 'EQUIPMENT'
  | 'SHIFT'
  | 'ALLOCATE_TO'
  | 'DONE_YN'
  | 'IMG'
>;

/** A task of a checklist, as the form sends it. */
export interface ComplianceRecord {
  tname: string;
  lname: string;
  day: string;
  usr: string;
  orderby: string;
  entusr: string;
  equipment: string;
  shift: string;
  sno?: string;
}

export interface FeedbackReply extends AnyRow {
  status?: string;
  message?: string;
}
