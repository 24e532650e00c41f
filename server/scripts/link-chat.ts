import type { VisitRow } from '../../src/session/rows';
import type { WhatsappNotice } from '../../src/shared/notices';
import type { ChatSaveRequest } from '../../src/task-chat/records';
import { Call, changes, Scripts } from '../call';
import { actingOn, findTask, markSeen, notYours, readStatus, saveMessage, thread, usersOf, withCopies } from './chat';
import { closeTask, sendClosingCode } from './tasks';

const task = (call: Call): VisitRow | undefined => findTask(call, call.text('COMPLAINT_NO'));

/** The task to be closed, if the link's user gave it or works on it. */
function closable(call: Call): VisitRow | undefined {
  const found = findTask(call, call.text('complaint_no'));
  return found && [found.USR, found.ALLOCATE_TO].includes(actingOn(call, found)) ? found : undefined;
}

/** The chat of a share link. Whoever has a link can reach these, so each looks whether its user belongs to the task. */
export const linkChatScripts: Scripts = {
  'read_status.php': changes(readStatus, call => call.text('type') !== 'READSTATUS'),

  'getTaskDet_url.php': call => {
    const found = task(call);
    const reader = actingOn(call, found);
    if (!found || !reader) return { STATUS: 'error', MESSAGE: notYours };
    const { SNO, COMPLAINT_NO, USR, ALLOCATE_TO, REMARKS, DT, FOLLOWDT, TARGET_DT, PARTY, PHONE } = found;
    const { FOLLOWACTION, CLOSE_DT } = found;
    const { FOLLOWUP_USER } = withCopies(found);
    const dates = { DT, FOLLOWDT, TARGET_DT, CLOSE_DT };
    const told = [reader, ...usersOf(found)];
    return {
      DATA: [{ SNO, COMPLAINT_NO, USR, ALLOCATE_TO, FOLLOWUP_USER, REMARKS, ...dates, FOLLOWACTION, PARTY, PHONE }],
      'TASK TELEGRAM': call.settings('TASK TELEGRAM').filter(({ NAME }) => told.includes(NAME ?? '')),
      COMPLAINT_CLOSE_OTP: call.settings('COMPLAINT_CLOSE_OTP'),
      COMMUNICATION_Y_N: call.settings('COMMUNICATION_Y_N'),
    };
  },

  'updateReadStatus.php': changes(call => {
    const found = findTask(call, call.text('taskno'));
    const reader = actingOn(call, found);
    if (!found || !reader) return { STATUS: 'error', MESSAGE: notYours };
    markSeen(
      call.company.chats.filter(({ CALLNO }) => CALLNO === found.COMPLAINT_NO),
      reader,
    );
    return { STATUS: 'success' };
  }),

  'urlChatDet.php': call => {
    const found = task(call);
    if (!found) return { status: 'error', message: 'This task does not exist any more.' };
    return actingOn(call, found) ? thread(call, found) : { status1: 'No access', message: notYours };
  },

  'urlChatSave.php': changes(call => saveMessage(call, call.json<ChatSaveRequest>('data'))),

  'urlWhatappMsg.php': changes(call => {
    // Customers have links, too: they reach the people of the company's tasks, and nobody else in its name.
    const phones = new Set([
      ...call.settings('TASK TELEGRAM').map(({ PRODCONS }) => PRODCONS),
      ...call.company.visits.map(({ PHONE }) => PHONE),
    ]);
    for (const { PHONE, MSG } of call.json<WhatsappNotice[]>('arr')) {
      if (phones.has(PHONE)) call.send('whatsapp', PHONE, MSG);
    }
    return { STATUS: 'success' };
  }),

  'getOtp_url.php': changes(call => sendClosingCode(call, closable(call))),
  'urlClose_task.php': changes(call => {
    const found = closable(call);
    return closeTask(found, actingOn(call, found) ?? '');
  }),
};
