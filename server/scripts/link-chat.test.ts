import type { VisitRow } from '../../src/session/rows';
import { Call } from '../call';
import { freshData } from '../data';
import { linkChatScripts } from './link-chat';

const data = freshData();
const [company] = data.companies;
const task = company.visits.find(({ USR, ALLOCATE_TO }) => USR !== ALLOCATE_TO) as VisitRow;
Object.assign(task, { FOLLOWUP_USER: 'CC1,', FOLLOWACTION: 'TASK' });
const { COMPLAINT_NO = '', USR = '', ALLOCATE_TO = '' } = task;

/** Calls a script as a user of a share link, and tells the answer as text. */
function ask(script: string, loggedinuser: string | null, fields: Record<string, unknown>): string {
  const texts = Object.entries(fields).map(([key, value]) => [
    key,
    typeof value === 'string' ? value : JSON.stringify(value),
  ]);
  const body = new URLSearchParams([...texts, ['loggedinuser', String(loggedinuser)]]);
  return JSON.stringify(linkChatScripts[script](new Call(data, company, company.users[0], `&${body}`, true)));
}

describe('a share link', () => {
  it.each([
    [USR, true],
    [ALLOCATE_TO, true],
    ['CC1', true],
    ['STRANGER', false],
    ['', false],
  ])('lets "%s" read and write: %s', (user, known) => {
    const marks = [{ SNO: '1', CALLNO: COMPLAINT_NO }];
    const message = { CALLNO: COMPLAINT_NO, REMARK: 'Hello', FROM_USR: user };
    expect(ask('getTaskDet_url.php', user, { COMPLAINT_NO }).includes('"DATA"')).toBe(known);
    expect(ask('urlChatDet.php', user, { COMPLAINT_NO }).includes('"status1"')).toBe(!known);
    expect(ask('read_status.php', user, { type: 'INSERT', data: marks }).includes('"success"')).toBe(known);
    expect(ask('urlChatSave.php', user, { data: message }).includes('"success"')).toBe(known);
    expect(ask('urlChatSave.php', user, { data: { ...message, FROM_USR: 'ADMIN' } })).toContain('"error"');
  });

  it('lets only who gave the task or works on it close it', () => {
    expect(ask('urlClose_task.php', 'CC1', { complaint_no: COMPLAINT_NO })).toContain('"error"');
    expect(ask('getOtp_url.php', 'CC1', { complaint_no: COMPLAINT_NO })).toContain('"error"');
    expect(ask('urlClose_task.php', ALLOCATE_TO, { complaint_no: COMPLAINT_NO })).toContain('"success"');
    expect(task.CLOSE_USR).toBe(ALLOCATE_TO);
  });

  it('writes to the people of the tasks only', () => {
    const notices = [task.PHONE, '9000000001'].map(PHONE => ({ NAME: USR, PHONE, MSG: 'Closed' }));
    ask('urlWhatappMsg.php', USR, { arr: notices });
    expect(data.outbox.map(({ to }) => to)).toContain(task.PHONE);
    expect(data.outbox.map(({ to }) => to)).not.toContain('9000000001');
  });
});
