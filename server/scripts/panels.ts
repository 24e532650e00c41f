import { getFormatDt, onlyTime, readDate } from '../../src/platform/dates';
import type { SaveReply, StatusReply, VisitRow } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { addEntry, isMilestone, markClosing, remarked } from './complaint-entries';
import { mayInstruct, notADay, ownTask, teamTask } from './task-rights';
import { isOfDay } from './visit-table';

const saved = (message: string): SaveReply => ({ status: 'success', message });
const refused = (message: string): SaveReply => ({ status: 'error', message });
const refusedTask = (MESSAGE: string): StatusReply => ({ STATUS: 'error', MESSAGE });

const same = (a: string | null | undefined, b: string): boolean => a?.toUpperCase() === b.toUpperCase();

/** The types of settings to which every user may add entries. */
const openLists = ['PRODUCT', 'PRODUCT LIST', 'FOLLOWUP ACTION', 'CURRENT CALL TYPE'];

/** Adds a row to the settings table, unless its type has one of that name. */
function addSetting(call: Call, TYPE: string, name: string, PRODISC = ''): SaveReply {
  const NAME = name.trim();
  if (!NAME) return refused('Please enter a name.');
  const isThere = call.settings(TYPE).some(row => same(row.NAME, NAME));
  if (call.isTaken(`${TYPE} ${NAME}`, isThere)) return refused(`${NAME} is in the list already.`);
  if (!isThere) call.company.settings.push({ TYPE, NAME, PRODISC });
  return saved(`${NAME} was added.`);
}

/** The column that takes the remark with which a user reopens a task. For a milestone, only the history takes it. */
function reopenedWith(call: Call, row: VisitRow): VisitRow {
  const remark = call.text('remarks');
  if (!remark || isMilestone(call, row)) return {};
  return mayInstruct(call) ? { EXTREM2: remark } : { REMARKS: remarked(call, row, remark) };
}

/** Scripts that save the panels of the popover. */
export const panelScripts: Scripts = {
  'cre_gentype.php': changes(call => {
    const type = call.text('type');
    if (!openLists.includes(type)) return refused('Nothing can be added to this list.');
    // Only call types take this column from the form. For an action, it names the party where days begin.
    return addSetting(call, type, call.text('name'), type === 'CURRENT CALL TYPE' ? call.text('seq') : '');
  }),
  'newparty_type.php': changes(call => addSetting(call, 'WEBDEALER CTG', call.text('new_type'))),

  'savedfstate.php': changes(call => {
    const { company, text } = call;
    const [STATE, STATION] = [text('state').trim(), text('station').trim()];
    if (!STATE || (!STATION && text('type') === 'STATION')) return refused('Please enter the state and the station.');
    const isThere = company.stations.some(row => same(row.STATE, STATE) && same(row.STATION, STATION));
    if (call.isTaken(`STATION ${STATE} ${STATION}`, isThere)) {
      return refused(`${STATION || STATE} is in the list already.`);
    }
    if (!isThere) company.stations.push({ STATE, STATION });
    return saved(`${STATION || STATE} was added.`);
  }),

  'opencheckin.php': changes(call => {
    const task = teamTask(call, call.json<VisitRow | null>('data')?.SNO);
    if (!task) return refusedTask('This task is not yours.');
    if (isOfDay(call.text('action'))) return refusedTask(notADay);
    const isOpen = task.FOLLOWACTION !== 'CLOSE';
    if (call.isTaken(`OPEN ${task.SNO}`, isOpen)) return refusedTask('This task is open already.');
    const follow = readDate(call.text('followdt'));
    call.write<VisitRow>(task, `OPEN ${task.SNO}`, {
      FOLLOWACTION: call.text('action') || 'TASK',
      FOLLOWDT: getFormatDt(follow),
      FOLLOW_TM: call.text('FOLLOWTM') || onlyTime(follow),
      ...reopenedWith(call, task),
    });
    markClosing(call, task);
    addEntry(call, task, { REMARKS: call.text('remarks') });
    return { STATUS: 'SUCCESS', MESSAGE: 'Task opened.' };
  }),

  'upd_allocate.php': changes(call => {
    const task = ownTask(call, call.text('sno'));
    if (!task) return refusedTask('This task is not yours.');
    const to = call.findUser(call.text('allocate_to').toUpperCase());
    if (!to) return refusedTask(`There is no user ${call.text('allocate_to')}.`);
    task.ALLOCATE_TO = to.USR;
    return { STATUS: 'success', MESSAGE: 'Updated Successfully.' };
  }),
};
