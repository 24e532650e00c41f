import { randomInt } from 'node:crypto';
import { getDtTmNew, getFormatDt, hourLabel, onlyTime, readDate } from '../../src/platform/dates';
import { foldText, wantedText } from '../../src/platform/rows';
import type { GentblRow, SaveReply, StatusReply, VisitRow } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { isOpen } from '../login';
import { findParty, presentName } from '../party-table';
import { seenRows } from './analysis-rows';
import { chatCounts, findTask, withCopies } from './chat';
import {
  addEntry,
  complaintText,
  customerPhone,
  dealt,
  keepCorrected,
  lacksCode,
  lacksReceipt,
  markClosing,
  pictured,
} from './complaint-entries';
import { nextSerial, taskNumbers } from './task-numbers';
import { ownTask, teamTask } from './task-rights';
import { isOfDay } from './visit-table';

export const isTask = ({ COMPLAINT_NO }: VisitRow): boolean => !!COMPLAINT_NO;

/** The tasks that each view shows to a user. */
const views: Record<string, (row: VisitRow, name: string) => boolean> = {
  'MY TASK': ({ ALLOCATE_TO }, name) => ALLOCATE_TO === name,
  'MY ALLOCATIONS': ({ USR }, name) => USR === name,
  'MY CC': ({ FOLLOWUP_USER }, name) => (FOLLOWUP_USER ?? '').split(',').includes(name),
};

function viewed({ company, user, text }: Call): VisitRow[] {
  const view = Object.hasOwn(views, text('mode')) ? views[text('mode')] : () => false;
  return company.visits.filter(row => isTask(row) && view(row, user.USR));
}

export const followUp = ({ FOLLOWDT, FOLLOW_TM }: VisitRow): Date => readDate(`${FOLLOWDT} ${FOLLOW_TM || '0:00'}`);

/** A task as lists show it, without its closing code, which only the customer may know. */
export const listed = (call: Call, row: VisitRow): VisitRow => ({
  ...withCopies(row),
  ...chatCounts(call, row.COMPLAINT_NO),
  OTP: '',
  DD: hourLabel(followUp(row)),
  DAY: followUp(row).toLocaleDateString('en', { weekday: 'long' }),
  FOLLOWUPDT: row.FOLLOWDT,
});

/** The types of tasks, each with the serial number that the next task gets. */
const taskTypes = (call: Call): GentblRow[] => {
  const BLNO = nextSerial(call);
  return call.settings('CURRENT CALL TYPE').map(row => ({ ...row, BLNO }));
};

const refuse = (message: string): SaveReply => ({ status: 'Error', message });

/** The columns that every save of a task writes, whether it is new or changed. */
const written = (call: Call, { text } = call): VisitRow => ({
  PARTY: presentName(call, text('PARTY')),
  PHONE: findParty(call, text('PARTY'))?.PHONE ?? '',
  REMARKS: text('REMARKS'),
  ALLOCATE_TO: text('ALLOCATE_TO'),
  FOLLOWUP_USER: text('FOLLOWUP_USER'),
  FOLLOWDT: getFormatDt(text('FOLLOWDT') || Date.now()),
  FOLLOW_TM: text('FOLLOWTM') || onlyTime(new Date()),
  TARGET_DT: text('TARGETDT') && getFormatDt(text('TARGETDT')),
  CURRENTCALL_TYPE: text('currentcalltype'),
});

function newTask(call: Call): VisitRow {
  const { user, text } = call;
  const [SNO, now] = [call.next('SNO'), Date.now()];
  return {
    SNO,
    MIN_SNO: SNO,
    USR: user.USR,
    DT: getFormatDt(now),
    DTTM: getDtTmNew(now),
    FOLLOWACTION: 'TASK',
    ...taskNumbers(call),
    LATITUDE: text('LATI'),
    LONGITUDE: text('LNG'),
  };
}

/** Adds a task. Some forms send a picture and a payment with it, which later changes of the task leave alone. */
function addTask(call: Call): VisitRow {
  const [entry, sold] = [written(call), dealt(call)];
  const task = call.once(call.company.visits, 'SNO', () => newTask(call), { ...entry, ...sold, ...pictured(call) });
  addEntry(call, task, { REMARKS: entry.REMARKS ?? '', ...sold });
  return task;
}

function saveTask(call: Call): object {
  const { company, user, text } = call;
  const isOld = text('UPDATE_TASK') === 'OLD';
  const old = isOld ? company.visits.find(row => isTask(row) && row.SNO === text('SNO')) : undefined;
  if (isOld && !old) return refuse('This task does not exist any more.');
  if (old && old.USR !== user.USR && user.agent_dealer !== 'ADMIN')
    return refuse(`Only ${old.USR} can change this task.`);
  if (old?.FOLLOWACTION === 'CLOSE') return refuse('This task is closed.');
  if (!text('PARTY') || !text('REMARKS')) return refuse('A task needs a party and a description.');
  if (!call.findUser(text('ALLOCATE_TO'))) return refuse(`There is no user ${text('ALLOCATE_TO')}.`);
  if ([text('FOLLOWDT'), text('TARGETDT')].some(date => date && isNaN(readDate(date).getTime()))) {
    return refuse('The dates of the task are not valid.');
  }
  const refusal = lacksReceipt(call, old ?? call.earlier(company.visits, 'SNO'));
  if (refusal) return refusal;
  const isCorrected = !!old?.OTP && old.PARTY !== presentName(call, text('PARTY'));
  if (old) {
    const [held, own] = [old.REMARKS ?? '', complaintText(call, old)];
    call.write(old, `TASK ${old.SNO}`, written(call));
    keepCorrected(call, old, held, own);
  }
  const milestone = old && company.milestones.find(({ COMPLAINT_NO }) => COMPLAINT_NO === old.COMPLAINT_NO);
  if (milestone) milestone.PARTY = old.PARTY ?? '';
  const task = old ?? addTask(call);
  // The code was sent to the former customer, but the new one will be asked for it when the complaint is closed.
  if (isCorrected) sendClosingCode(call, task);
  const { COMPLAINT_NO: indbl, SNO: sno, COMPLAINT_BLNO: blno } = task;
  return {
    status: 'Success',
    message: old ? 'Task updated successfully' : 'Task saved successfully',
    rows: 1,
    indbl,
    sno,
    blno,
  };
}

/** Closes a task. If the same user closes it again, the response is the same, since the first one may have got lost. */
export function closeTask(call: Call, task: VisitRow | undefined): StatusReply {
  if (!task) return { STATUS: 'error', MESSAGE: 'This task is not yours to close.' };
  // Working days stand in the same table. Users are paid by them, so they can't be closed like tasks.
  if (isOfDay(task.FOLLOWACTION)) return { STATUS: 'error', MESSAGE: 'A working day can’t be closed as a task.' };
  const isClosed = task.FOLLOWACTION === 'CLOSE';
  if (isClosed && task.CLOSE_USR !== call.user.USR) return { STATUS: 'error', MESSAGE: 'This task is closed already.' };
  const refusal = isClosed ? undefined : lacksCode(call, task);
  if (refusal) return { STATUS: 'error', MESSAGE: refusal.message };
  if (!isClosed) {
    task.FOLLOWACTION = 'CLOSE';
    markClosing(call, task);
    addEntry(call, task);
  }
  return { STATUS: 'success', MESSAGE: 'Closed Successfully' };
}

/** Closes a task of the user. The complaint form sends only the number, after its reply has closed the complaint. */
const closeOwn = (call: Call): StatusReply =>
  closeTask(call, ownTask(call, call.text('sno') || findTask(call, call.text('complaint_no'))?.SNO));

/** Sends the closing code to the customer's present phone. A code that they got before stays the same. */
export function sendClosingCode(call: Call, task: VisitRow | undefined): object[] {
  const phone = task && customerPhone(call, task);
  if (!phone) return [{ STATUS: 'error', MESSAGE: 'This complaint has no phone number, or is not yours.' }];
  const OTP = (task.OTP ||= String(randomInt(100_000, 1_000_000)));
  call.send('sms', phone, `${OTP} is the code that closes complaint ${task.COMPLAINT_NO}.`);
  return [{ STATUS: 'success', OTP }];
}

/** Scripts for the task pages. */
export const taskScripts: Scripts = {
  'new_task_detail.php': call => ({
    TASKS: viewed(call)
      .filter(({ FOLLOWDT }) => FOLLOWDT === getFormatDt(call.text('dt')))
      .map(row => listed(call, row)),
  }),

  'task_detail.php': call => ({
    DATA: viewed(call)
      .filter(({ FOLLOWACTION }) => FOLLOWACTION !== 'CLOSE')
      .sort((a, b) => followUp(b).getTime() - followUp(a).getTime())
      .map(row => listed(call, row)),
  }),

  'unvSearch_new.php': call => {
    const wanted = wantedText(call.text('search'));
    const found = seenRows(call).filter(
      row => isTask(row) && [row.REMARKS, row.PARTY].some(text => foldText(text).includes(wanted)),
    );
    return { STATUS: 'success', DATA: found.map(row => listed(call, row)) };
  },

  'visitat_task.php': changes(saveTask),
  'close_checkin.php': changes(closeOwn),
  'getOtp.php': changes(call => sendClosingCode(call, teamTask(call, findTask(call, call.text('complaint_no'))?.SNO))),
  'getchatcount.php': call => ({ CHAT_COUNT: Number(chatCounts(call, call.text('COMPLAINT_NO')).CHAT_COUNT) }),

  'complainant_phno.php': call => ({
    STATUS: 'success',
    DATA: [findParty(call, call.text('party'))].flatMap(party => (party ? [{ PHONE: party.PHONE }] : [])),
  }),

  'generateTaskno.php': call => ({ CURRENT_CALL_TYPE: taskTypes(call) }),
  'markVstList.php': call => ({
    CURRENT_CALL_TYPE: taskTypes(call),
    FOLLOWUP: call.settings('FOLLOWUP ACTION'),
    PRODUCT: call.settings('PRODUCT'),
    PAYMENT: call.settings('PAYMENT'),
    TRAVEL_RATE: call.settings('TRAVEL RATE'),
  }),

  'getEmail.php': ({ company }) => ({
    STATUS: 'SUCCESS',
    IDS: company.users.filter(user => isOpen(user)).map(({ USR, EMAIL }) => ({ USR, EMAIL })),
  }),

  'IMGTYP.php': () => ({ data: [{ NAME: 'SITE PHOTO', PRODISC: '*' }, { NAME: 'DOCUMENT' }] }),
};

/** The published version of the app, which it also requests before a login. */
export const version = (): object => ({ errocr: 'success', message: '1', showverno: '1.0.0', link: '' });
