import { getFormatDt, readDate } from '../../src/platform/dates';
import type { ReminderRow } from '../../src/session/rows';
import type { ReminderQuery, ReminderRequest } from '../../src/task-chat/records';
import { Call, changes, Scripts, words } from '../call';
import { actingOn, findTask, notYours } from './chat';

const names = ({ TOUSR }: ReminderRow): string[] => (TOUSR ?? '').split(',').map(name => name.trim());

const refuse = (MESSAGE: string) => ({ STATUS: 'error', MESSAGE });
const badDate = refuse('The date of the reminder is not valid.');
const noTime = refuse('Please select the time of the reminder.');
const isDate = (text: string): boolean => !isNaN(readDate(text).getTime());

/** The reminders for the user, or those that the user set for others. The request can limit them to one task. */
function select(call: Call): ReminderRow[] {
  const me = call.user.USR;
  const { TASKNO } = call.json<Partial<ReminderQuery>>('data');
  const forOthers = call.text('REM_TYPE').endsWith('OTHERS');
  return call.company.reminders
    .filter(({ PERIOD }) => !TASKNO || PERIOD === TASKNO)
    .filter(row => (forOthers ? row.BYUSR === me && names(row).some(name => name !== me) : names(row).includes(me)));
}

function insert(call: Call): object {
  const { REMARKS, DT, TM, USR_SHOW, TASKNO } = words(call.json<ReminderRequest | null>('data'));
  const task = findTask(call, TASKNO);
  if (!task) return refuse('This task does not exist any more.');
  if (!actingOn(call, task)) return refuse(notYours);
  if (!isDate(DT)) return badDate;
  if (!TM) return noTime;
  call.once<ReminderRow>(call.company.reminders, 'SNO', () => ({ SNO: call.next('REMINDER') }), {
    DT: getFormatDt(DT),
    TM,
    REMARKS,
    BYUSR: call.user.USR,
    // Without any recipient, the reminder is for its author.
    TOUSR: USR_SHOW || call.user.USR,
    PERIOD: TASKNO,
    TASKREM: task.REMARKS,
  });
  return { STATUS: 'success', MESSAGE: 'Reminder set successfully' };
}

function edit(call: Call): object {
  const { SNO, DT, TM } = words(call.json<ReminderRow | null>('data'));
  const row = call.company.reminders.find(held => held.SNO === SNO);
  if (!row || row.BYUSR !== call.user.USR) return refuse('Only who set a reminder can change it.');
  if (!isDate(DT ?? '')) return badDate;
  if (!TM) return noTime;
  Object.assign(row, { DT: getFormatDt(DT ?? ''), TM });
  return { STATUS: 'success', MESSAGE: 'Reminder changed successfully', USERS: row.TOUSR };
}

export const reminderScripts: Scripts = {
  'save_reminder.php': changes(
    call => {
      if (call.text('type') === 'SELECT') return { STATUS: 'success', MESSAGE: select(call) };
      return call.text('type') === 'EDIT' ? edit(call) : insert(call);
    },
    call => call.text('type') !== 'SELECT',
  ),
};
