import type { StatusReply, VisitRow } from '../../src/session/rows';
import type { LinkMark, WhatsappNotice } from '../../src/shared/task/notices';
import type { ChatSaveRequest } from '../../src/task-chat/records';
import { Call, changes, Scripts } from '../call';
import { linkMark } from '../login';
import {
  actingOn,
  findTask,
  isCustomer,
  markSeen,
  notYours,
  reachable,
  readStatus,
  readThread,
  saveMessage,
  usersOf,
  withCopies,
} from './chat';
import { complaintText, isComplaint } from './complaint-entries';
import { closeTask, sendClosingCode } from './tasks';

const task = (call: Call): VisitRow | undefined => findTask(call, call.text('COMPLAINT_NO'));

/** Finds the task to close, if the link's user gave it or works on it. */
function closable(call: Call): VisitRow | undefined {
  const found = findTask(call, call.text('complaint_no'));
  return found && [found.USR, found.ALLOCATE_TO].includes(actingOn(call, found)) ? found : undefined;
}

/**
 * The phones to which a link's user may send messages in the company's name: those of the task's users and customer.
 */
function phonesOf(call: Call): Set<string | null | undefined> {
  const own = findTask(call, call.link);
  const people = own && actingOn(call, own) ? usersOf(own) : [];
  const rows = reachable(call).filter(({ NAME }) => people.includes(NAME ?? ''));
  return new Set([...rows.map(({ PRODCONS }) => PRODCONS), people.length ? own?.PHONE : undefined]);
}

/**
 * Returns the signatures for the share links of a task's users. A customer gets only the one for the assigned user,
 * since that is the link by which customers open their complaint.
 */
function marks(call: Call): StatusReply & { DATA?: LinkMark[] } {
  const found = findTask(call, call.text('taskno'));
  if (!found || !actingOn(call, found)) return { STATUS: 'error', MESSAGE: notYours };
  const number = found.COMPLAINT_NO ?? '';
  const names = isCustomer(call) ? [found.ALLOCATE_TO ?? ''] : usersOf(found);
  return { STATUS: 'success', DATA: names.map(USR => ({ USR, MARK: linkMark(call.data, call.company, number, USR) })) };
}

/** Scripts for the chat page of a share link. Each one checks that the link's user belongs to the task. */
export const linkChatScripts: Scripts = {
  'task_linkmarks.php': marks,
  'read_status.php': changes(readStatus, call => call.text('type') !== 'READSTATUS'),

  'getTaskDet_url.php': call => {
    const found = task(call);
    const reader = actingOn(call, found);
    if (!found || !reader) return { STATUS: 'error', MESSAGE: notYours };
    const { SNO, COMPLAINT_NO, USR, ALLOCATE_TO, DT, FOLLOWDT, TARGET_DT, PARTY, PHONE } = found;
    // The complaint's customer opens the same link, and mustn't see the internal remarks below the text.
    const REMARKS = isComplaint(call, found) ? complaintText(call, found) : found.REMARKS;
    const { FOLLOWACTION, CLOSE_DT } = found;
    const { FOLLOWUP_USER } = withCopies(found);
    const dates = { DT, FOLLOWDT, TARGET_DT, CLOSE_DT };
    const told = [reader, ...usersOf(found)];
    return {
      DATA: [{ SNO, COMPLAINT_NO, USR, ALLOCATE_TO, FOLLOWUP_USER, REMARKS, ...dates, FOLLOWACTION, PARTY, PHONE }],
      'TASK TELEGRAM': reachable(call).filter(({ NAME }) => told.includes(NAME ?? '')),
      COMPLAINT_CLOSE_OTP: isComplaint(call, found) ? call.settings('COMPLAINT_CLOSE_OTP') : [],
      COMMUNICATION_Y_N: call.settings('COMMUNICATION_Y_N'),
    };
  },

  'updateReadStatus.php': changes(call => {
    const found = findTask(call, call.text('taskno'));
    const reader = actingOn(call, found);
    if (!found || !reader) return { STATUS: 'error', MESSAGE: notYours };
    markSeen(
      call,
      call.company.chats.filter(({ CALLNO }) => CALLNO === found.COMPLAINT_NO),
      reader,
    );
    return { STATUS: 'success' };
  }),

  'urlChatDet.php': call => readThread(call, task(call)),
  'urlChatSave.php': changes(call => saveMessage(call, call.json<ChatSaveRequest>('data'))),

  'urlWhatappMsg.php': changes(call => {
    const phones = phonesOf(call);
    for (const { PHONE, MSG } of call.json<WhatsappNotice[]>('arr')) {
      if (phones.has(PHONE)) call.send('whatsapp', PHONE, MSG);
    }
    return { STATUS: 'success' };
  }),

  'getOtp_url.php': changes(call => sendClosingCode(call, closable(call))),
  'urlClose_task.php': changes(call => closeTask(call, closable(call))),
};
