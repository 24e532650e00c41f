import type {
  ComplaintChoiceList,
  ComplaintSubfieldRow,
  ComplaintSubfieldValue,
  ComplianceRow,
} from '../../src/session/rows/complaints';

/** One step in the history of a task, complaint or milestone. The visit table holds only the present state. */
export interface WorkEntry {
  COMPLAINT_NO: string;
  DT: string;
  DTTM: string;
  USR: string;
  ALLOCATE_TO: string;
  FOLLOWACTION: string;
  REMARKS: string;
  IMG?: string;
  /** What was sold and collected in this step. */
  PRODUCT?: string;
  PAYMENT?: string;
  AMT?: string;
  RECEIPT_TYPE?: string;
  RECEIPT_NO?: string;
  /** The user and key of the save that made this entry, by which a repeated save finds it. */
  key?: string;
}

/** A checklist's task with the day on which it was done last. */
export type ChecklistTask = ComplianceRow & { DONE_DT?: string };

/** A milestone that was allocated to a user. Its present state is in its row of the visit table. */
export interface Milestone {
  COMPLAINT_NO: string;
  PARTY: string;
  CTYPE: string;
  NAME: string;
  /** The milestone's position among those of its call type, "#" and its name, as in "2#Drawings approved". */
  REMARKS: string;
  ALLOC_DATE: string;
}

export interface ComplaintTables {
  /** The history of tasks, complaints and milestones, oldest entry first. */
  entries: WorkEntry[];
  /** The text that the customer reads, for complaints whose text was corrected, by complaint number. */
  correctedTexts: Record<string, string | undefined>;
  milestones: Milestone[];
  checklists: ChecklistTask[];
  /** The lists from which the answers to the company's own questions are chosen. */
  choices: ComplaintChoiceList[];
  /** The questions for each main type of complaint, and the answers by complaint number. */
  subfields: Record<string, ComplaintSubfieldRow[]>;
  subfieldValues: Record<string, ComplaintSubfieldValue[]>;
  /** The secret in the feedback link of each complaint, by complaint number. */
  feedbackMarks: Record<string, string>;
}
