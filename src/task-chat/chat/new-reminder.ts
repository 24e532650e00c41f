import { getFormatDt, inputDate } from '../../platform/dates';
import { VisitRow } from '../../session/rows';
import { MailRecord } from '../../session/user/messaging';
import { reminderMail, reminderTime } from '../../shared/reminders/reminder-texts';
import { ReminderRequest } from '../records';

/** A reminder for today, without any entry yet. */
export const newReminder = (BYUSR: string, TASKNO: string): ReminderRequest => ({
  REMARKS: '',
  DT: inputDate(Date.now()),
  TM: '',
  USR_SHOW: '',
  USR: '',
  BYUSR,
  TASKNO,
});

/** What the thread says of a new reminder. */
export const reminderLine = (remind: ReminderRequest): string =>
  `${remind.BYUSR} has set a reminder ${remind.REMARKS} for ${remind.USR_SHOW} scheduled at ${reminderTime(remind)}`;

export const newReminderMail = (remind: ReminderRequest, { PARTY }: VisitRow): MailRecord => ({
  ...reminderMail({ ...remind, DT: getFormatDt(remind.DT), PERIOD: remind.TASKNO }),
  organizer_name: PARTY ?? '',
});
