import type { AnyRow, Columns, GentblRow, SaveReply } from './common';

// The company's own questions about a complaint

/** One question: how it is answered, who sees it and who must answer it. */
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
    /** The answer, while the form holds it. */
    FVALUE?: string | number | null;
    /** The answer that the complaint brought along. */
    loaded?: string | null;
  };

export interface ComplaintChoiceList {
  NAME: string;
  /** Heads the list. */
  PRODCONS?: string | null;
  DETAIL_LIST: GentblRow[];
}

/** What a complaint's repair costs: proposed first, then approved. */
export type ComplaintBillRow = Columns<'BILL_TYPE' | 'PARTS_USED' | 'AMT_PROPOSED' | 'PROPOSED_REM'>;

/** A question about one main type of complaint: "C" asks for a text, "D" for a date, "N" for a number. */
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

/** A milestone of a project, for the one who allocates it. Without a number nobody works on it yet. */
export type CheckProjectRow = Columns<'NAME' | 'CTYPE' | 'COMPLAINT_NO' | 'ALLOC_DATE' | 'TARGET_DATE'>;

/** What was allocated, with the numbers that the service gave: others may have taken those that the form proposed. */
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

/** A user whom the caller may give a task, with whom he is mapped to. */
export type ComplianceUserRow = Columns<'USR' | 'MAPPED_USER' | 'COMPANY'>;

/** One task of a checklist, which is due on one weekday. */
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

/** A checklist's task as the form saves it. */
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
