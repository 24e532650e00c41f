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

/** What the thread says of a new reminder, which is its user's own where he names nobody. */
export const reminderLine = ({ BYUSR, REMARKS, USR_SHOW, ...time }: ReminderRequest): string =>
  `${BYUSR} has set a reminder ${REMARKS} for ${USR_SHOW || BYUSR} scheduled at ${reminderTime(time)}`;

export const newReminderMail = (remind: ReminderRequest, { PARTY }: VisitRow): MailRecord => ({
  ...reminderMail({ ...remind, DT: getFormatDt(remind.DT), PERIOD: remind.TASKNO }),
  organizer_name: PARTY ?? '',
});
