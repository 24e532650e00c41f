import type {
  ComplaintChoiceList,
  ComplaintSubfieldRow,
  ComplaintSubfieldValue,
  ComplianceRow,
} from '../../src/session/rows/complaints';

/** What somebody did on a complaint or a milestone. The visit table holds only how each stands now. */
export interface WorkEntry {
  COMPLAINT_NO: string;
  DT: string;
  DTTM: string;
  USR: string;
  ALLOCATE_TO: string;
  FOLLOWACTION: string;
  REMARKS: string;
  IMG?: string;
  /** What was sold and collected then. */
  PRODUCT?: string;
  PAYMENT?: string;
  AMT?: string;
  RECEIPT_TYPE?: string;
  RECEIPT_NO?: string;
  /** The key of the save that made it. */
  key?: string;
}

/** A checklist's task with the day on which it was done last. */
export type ChecklistTask = ComplianceRow & { DONE_DT?: string };

/** A milestone that somebody works on. How it stands is in its row of the visit table. */
export interface Milestone {
  COMPLAINT_NO: string;
  PARTY: string;
  CTYPE: string;
  NAME: string;
  /** Its place in the list of the call type, "#" and its name. */
  REMARKS: string;
  ALLOC_DATE: string;
}

/** The tables of this feature alone. */
export interface ComplaintTables {
  /** What was done on complaints and milestones, oldest first. */
  entries: WorkEntry[];
  /** What a customer reads of his complaint since its text was corrected, by its number. */
  correctedTexts: Record<string, string | undefined>;
  milestones: Milestone[];
  checklists: ChecklistTask[];
  /** What the company's own questions offer to choose from. */
  choices: ComplaintChoiceList[];
  /** The questions about each main type of complaint, and the answers by complaint. */
  subfields: Record<string, ComplaintSubfieldRow[]>;
  subfieldValues: Record<string, ComplaintSubfieldValue[]>;
  /** The random text in each complaint's feedback link. */
  feedbackMarks: Record<string, string>;
}
