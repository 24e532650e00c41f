import { inputDate, onlyTime, readDate, time12, wireDay } from '../../platform/dates';
import { ReminderRow } from '../../session/rows';
import { MailRecord } from '../../session/user/messaging';
import { UserService } from '../../session/user/user.service';
import { fitting, TaskNews } from '../task/notices';
import { Refusal } from '../form/refuse';

/** A reminder's day and time as "05-Jan-2026 02:30 PM" */
export function reminderTime({ DT, TM }: Pick<ReminderRow, 'DT' | 'TM'>): string {
  const at = readDate(DT ?? '');
  const [hour, minute] = (TM ?? '').split(':').map(Number);
  at.setHours(hour || 0, minute || 0);
  return `${wireDay(at)} ${time12(at)}`;
}

/** The reason why a reminder can't be set for this day ("2026-01-05") and time ("14:30"), if there is one. */
export function reminderFault(day: string, time: string, now = new Date()): Refusal | undefined {
  const today = inputDate(now);
  if (!day) return ['DT', 'Please select the date of the reminder.'];
  if (day < today) return ['DT', 'A reminder can not be set for a past day.'];
  if (!time) return ['TM', 'Please select the time of the reminder.'];
  if (day === today && time < onlyTime(now).slice(0, 5)) return ['TM', 'This time is over. Please select a later one.'];
  return undefined;
}

/** The message in the task's chat about a reminder that was moved. */
export const chatLine = (remind: ReminderRow, user: string, users: string): string =>
  `${user} has reset a reminder ${remind.REMARKS} for ${users} scheduled at ${reminderTime(remind)}`;

export function reminderNews(remind: ReminderRow, user: UserService, users: string, line: string): TaskNews {
  const { PERIOD, TOUSR, TASKREM } = remind;
  const { varUsr, tele_compname } = user;
  const company = tele_compname == null ? '' : `[${tele_compname} (Communication)]`;
  const by = `Allocated By : ${varUsr} `;
  return {
    taskNo: PERIOD ?? '',
    names: users.split(',').map(name => name.trim()),
    messenger: fitting(
      (task, line) =>
        [
          `${company} `,
          ' ',
          `${PERIOD} `,
          by,
          `Allocated To : ${TOUSR} `,
          `Task : ${task} `,
          `${varUsr}  ${line}`,
        ].join('\n'),
      [TASKREM ?? '', line],
    ),
    whatsapp: [PERIOD, by, `Assigned To : ${TOUSR} `, `Task : ${TASKREM} `, `${varUsr}  *${line}*`].join('\n'),
  };
}

export const reminderMail = ({ REMARKS, DT, TM, PERIOD, BYUSR }: ReminderRow): MailRecord => ({
  subject: REMARKS ?? '',
  desc: REMARKS ?? '',
  receiver_email: '',
  organizer_name: '',
  reminder_date: DT ?? '',
  reminder_time: TM ?? '',
  task_no: PERIOD ?? '',
  byusr: BYUSR ?? '',
});
