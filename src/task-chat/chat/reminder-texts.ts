import { getDtTm12, getFormatDt } from '../../platform/dates';
import { MailRecord } from '../../session/user/messaging';
import { ReminderRequest } from '../records';

/** A new reminder without any entry yet. */
export const emptyReminder = (today: string, BYUSR: string, TASKNO: string): ReminderRequest => ({
  REMARKS: '',
  DT: today,
  TM: '',
  USR_SHOW: '',
  USR: '',
  BYUSR,
  TASKNO,
});

/** "05-Jan-2026 09:30 AM" */
function moment({ DT, TM }: ReminderRequest): string {
  const text = getDtTm12(`${getFormatDt(DT)} ${TM || '00:00'}`);
  return text.replace(/-\w{3}-/, month => month[0] + month[1] + month.slice(2).toLowerCase());
}

/** What the thread says of a new reminder. */
export const reminderLine = (remind: ReminderRequest): string =>
  `${remind.BYUSR} has set a reminder ${remind.REMARKS} for ${remind.USR_SHOW} scheduled at ${moment(remind)}`;

export const reminderMail = (remind: ReminderRequest, party: string): MailRecord => ({
  subject: remind.REMARKS,
  desc: remind.REMARKS,
  receiver_email: '',
  organizer_name: party,
  reminder_date: getFormatDt(remind.DT),
  reminder_time: remind.TM,
  task_no: remind.TASKNO,
  byusr: remind.BYUSR,
});
