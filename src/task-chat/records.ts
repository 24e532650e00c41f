import type { SaveReply } from '../session/rows';

/** What the chat of a task exchanges with the service. */

export interface ChatMessageRow {
  SNO: string;
  /** The number of its task. */
  CALLNO: string;
  FROM_USR: string;
  REMARK: string;
  ENTRYTM: string;
  /** The quoted message's author and beginning, or empty. */
  TAG_PREFIX?: string | null;
  TAG_PREFIX_SNO?: string | null;
  ALL_READ?: string | null;
  TASK_SNO?: string | null;
}

export interface ChatDayGroup {
  /** "05-JAN-2026" */
  dt: string;
  /** What the service calls that day. */
  days?: string | null;
  data: ChatMessageRow[];
}

/** The messages by day, or why there are none to read. */
export type ThreadReply = ChatDayGroup[] | SaveReply | null;

export interface ChatSaveRequest {
  CALLNO: string;
  ENTDT: string;
  REMARK: string;
  FROM_USR: string;
  TO_USR: string;
  READ_BY: null;
  TAG_PREFIX: string;
  TAG_PREFIX_SNO: string;
}

export type ReadMarkEntry = Pick<ChatMessageRow, 'SNO' | 'CALLNO' | 'FROM_USR' | 'TASK_SNO'>;

export interface ReadStatusRow {
  READBY: string;
  READBY_DTTM?: string | null;
  /** "Y" seen, "N" not seen */
  READBY_STATUS: string;
}

export interface ReminderRequest {
  REMARKS: string;
  DT: string;
  /** "09:30", or empty */
  TM: string;
  USR_SHOW: string;
  USR: { USR?: string | null }[] | '';
  BYUSR: string;
  TASKNO: string;
}

export type ReminderQuery = Pick<ReminderRequest, 'BYUSR' | 'TASKNO'>;
