import { getFormatDt, inputDate } from '../../platform/dates';
import { VisitRow } from '../../session/rows';
import { MailRecord } from '../../session/user/messaging';
import { reminderMail, reminderTime } from '../../shared/reminders/reminder-texts';
import { ReminderRequest } from '../records';

/** An empty reminder with today's date. */
export const newReminder = (BYUSR: string, TASKNO: string): ReminderRequest => ({
  REMARKS: '',
  DT: inputDate(Date.now()),
  TM: '',
  USR_SHOW: '',
  USR: '',
  BYUSR,
  TASKNO,
});

/** The message that announces a new reminder in the thread. A reminder without recipients is for its author. */
export const reminderLine = ({ BYUSR, REMARKS, USR_SHOW, ...time }: ReminderRequest): string =>
  `${BYUSR} has set a reminder ${REMARKS} for ${USR_SHOW || BYUSR} scheduled at ${reminderTime(time)}`;

export const newReminderMail = (remind: ReminderRequest, { PARTY }: VisitRow): MailRecord => ({
  ...reminderMail({ ...remind, DT: getFormatDt(remind.DT), PERIOD: remind.TASKNO }),
  organizer_name: PARTY ?? '',
});
