import type { SaveReply } from '../session/rows';

/** The records that a task's chat exchanges with the server. */

export interface ChatMessageRow {
  SNO: string;
  /** The number of the message's task. */
  CALLNO: string;
  FROM_USR: string;
  REMARK: string;
  ENTRYTM: string;
  /** The author and the beginning of the quoted message, or empty. */
  TAG_PREFIX?: string | null;
  TAG_PREFIX_SNO?: string | null;
  ALL_READ?: string | null;
  TASK_SNO?: string | null;
}

export interface ChatDayGroup {
  /** "05-JAN-2026" */
  dt: string;
  /** The server's name for the day: "Today", "Yesterday" or the weekday. */
  days?: string | null;
  data: ChatMessageRow[];
}

/** The messages by day, or the reason why the thread can't be read. */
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
