import { getFormatDt, readDate } from '../../src/platform/dates';
import type { ComplianceRecord, ComplianceRow } from '../../src/session/rows/complaints';
import { Call, changes, Scripts, words } from '../call';
import type { ChecklistTask } from '../tables';

const success = (MESSAGE: string) => ({ STATUS: 'success', MESSAGE });
const refused = (MESSAGE: string) => ({ STATUS: 'error', MESSAGE });
const days = ['SUN', 'MON', 'TUE', 'WED', 'THU', 'FRI', 'SAT'];

/** The present week, from Sunday to Saturday. Each checklist is due once a week. */
function thisWeek(now = new Date()): { START_DT: string; END_DT: string; has: (date?: string) => boolean } {
  const at = (weekday: number) => new Date(now.getFullYear(), now.getMonth(), now.getDate() - now.getDay() + weekday);
  const [start, end] = [at(0), at(6)];
  const has = (date?: string): boolean => !!date && readDate(date) >= start && readDate(date) <= end;
  return { START_DT: getFormatDt(start), END_DT: getFormatDt(end), has };
}

/** The user's checklist tasks, or all of them for an administrator. */
const ownTasks = ({ company, user }: Call): ChecklistTask[] =>
  company.checklists.filter(({ USERNM }) => user.agent_dealer === 'ADMIN' || USERNM === user.USR);

const byPlace = (a: ChecklistTask, b: ChecklistTask): number => Number(a.ORDER_BY) - Number(b.ORDER_BY);

function save(call: Call): object {
  const { company, user, text } = call;
  if (text('mode') === 'LIST') return { STATUS: 'success', DATA: company.checklists };
  if (user.agent_dealer !== 'ADMIN') return refused('Only an administrator can change checklists.');
  const sent = words(call.json<ComplianceRecord[] | null>('data')?.[0]);
  if (!days.includes(sent.day) || !sent.lname || !sent.tname) return refused('A task needs its day, list and name.');
  if (!call.findUser(sent.usr)) return refused(`There is no user ${sent.usr}.`);
  const written: ComplianceRow = {
    ENTDAY: sent.day,
    BEATNM: sent.lname,
    PARTYNM: sent.tname,
    USERNM: sent.usr,
    ORDER_BY: sent.orderby,
    EQUIPMENT: sent.equipment,
    SHIFT: sent.shift,
  };
  if (text('mode') === 'UPDATE') {
    const row = company.checklists.find(({ SNO }) => SNO === sent.sno);
    if (!row) return refused('This task does not exist any more.');
    call.write(row, `CHECKLIST ${row.SNO}`, written);
    return success('Updated successfully');
  }
  call.once(company.checklists, 'SNO', () => ({ SNO: call.next('CHECKLIST'), ...written, IMG: null }), written);
  return success('Saved Successfully');
}

function done(call: Call): object {
  const { text } = call;
  const week = thisWeek();
  const tasks = ownTasks(call).sort(byPlace);
  if (text('type') === 'LIST') {
    const lists = new Map(tasks.map(({ BEATNM, ENTDAY }) => [BEATNM, { BEATNM, ENTDAY }]));
    return { ...success(''), LIST: [...lists.values()] };
  }
  if (text('type') === 'DET') {
    const DATA = tasks.map(({ DONE_DT, ...task }) => ({ ...task, DONE_YN: week.has(DONE_DT) ? 'Y' : 'N' }));
    return { ...success(''), DATA, START_DT: week.START_DT, END_DT: week.END_DT };
  }
  const task = tasks.find(({ SNO }) => SNO === text('sno'));
  if (!task) return refused('This task is not yours.');
  const isDone = text('val') === 'Y';
  // If somebody has done the task already, their name stays: a device that loaded the list before doesn't know it.
  const known = isDone && week.has(task.DONE_DT) ? task.ALLOCATE_TO : '';
  Object.assign(task, { ALLOCATE_TO: text('allocate_to') || known, DONE_DT: isDone ? getFormatDt(Date.now()) : '' });
  return success(isDone ? 'Task marked done' : 'Task reopened');
}

export const complianceScripts: Scripts = {
  'compliance_param.php': call => ({
    SHIFT_LIST: call.settings('SHIFT'),
    USERLIST: call.company.users
      .filter(({ ACTIVEYN, agent_dealer }) => ACTIVEYN === 'Y' && agent_dealer !== 'DEALER')
      .map(({ USR }) => ({ USR, COMPANY: call.company.info.NAME })),
  }),
  'compliance_save.php': changes(save, ({ text }) => text('mode') !== 'LIST'),
  'compliance_done.php': changes(done, ({ text }) => !['LIST', 'DET'].includes(text('type'))),
};
