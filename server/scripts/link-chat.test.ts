import type { LinkMark } from '../../src/shared/task/notices';
import { Call } from '../call';
import { freshData } from '../data';
import { requestBody } from '../request-body';
import type { User } from '../tables';
import { linkChatScripts } from './link-chat';

const data = freshData();
const [company] = data.companies;
const [copied, stranger] = company.users.filter(
  ({ agent_dealer }) => agent_dealer === 'ADMIN' || agent_dealer === 'DEALER',
);
const [task, other] = company.visits.filter(
  ({ COMPLAINT_NO, USR, ALLOCATE_TO }) => COMPLAINT_NO && USR !== ALLOCATE_TO,
);
Object.assign(task, { FOLLOWUP_USER: `${copied.USR},`, FOLLOWACTION: 'TASK' });
const { COMPLAINT_NO = '', USR = '', ALLOCATE_TO = '' } = task;

/** Calls a script as a user of the task's share link, and returns the response as text. */
function ask(script: string, name: string | null, fields: Record<string, unknown>, link = COMPLAINT_NO): string {
  const user = company.users.find(held => held.USR === name) as User;
  const call = new Call(data, company, user, requestBody(fields), link ?? '');
  return JSON.stringify(linkChatScripts[script](call));
}

describe('a share link', () => {
  it.each([
    [USR, true],
    [ALLOCATE_TO, true],
    [copied.USR, true],
    [stranger.USR, false],
  ])('lets "%s" read and write: %s', (user, known) => {
    const marks = [{ SNO: '1', CALLNO: COMPLAINT_NO }];
    const message = { CALLNO: COMPLAINT_NO, REMARK: 'Hello', FROM_USR: user };
    expect(ask('getTaskDet_url.php', user, { COMPLAINT_NO }).includes('"DATA"')).toBe(known);
    expect(ask('urlChatDet.php', user, { COMPLAINT_NO }).includes('"status1"')).toBe(!known);
    expect(ask('read_status.php', user, { type: 'INSERT', data: marks }).includes('"success"')).toBe(known);
    expect(ask('urlChatSave.php', user, { data: message }).includes('"success"')).toBe(known);
    expect(ask('urlChatSave.php', user, { data: { ...message, FROM_USR: 'ADMIN2' } })).toContain('"error"');
  });

  it('opens no other task of its user', () => {
    other.FOLLOWUP_USER = `${USR},`;
    const number = other.COMPLAINT_NO;
    expect(ask('urlChatDet.php', USR, { COMPLAINT_NO: number })).toContain('"status1"');
    expect(ask('urlClose_task.php', USR, { complaint_no: number })).toContain('"error"');
    expect(ask('task_linkmarks.php', USR, { taskno: number })).toContain('"error"');
  });

  it("returns link signatures for the task's people, but gives customers only the worker's", () => {
    const marked = (taskno = '') => {
      const answer = JSON.parse(ask('task_linkmarks.php', USR, { taskno }, taskno)) as { DATA: LinkMark[] };
      return answer.DATA.map(mark => mark.USR);
    };
    expect(marked(COMPLAINT_NO ?? '')).toEqual([USR, ALLOCATE_TO, copied.USR]);
    Object.assign(other, { COMPLAINT_NO: 'COM-1', USR, FOLLOWUP_USER: '' });
    expect(marked('COM-1')).toEqual([other.ALLOCATE_TO]);
  });

  it("lets only the task's creator or worker close it, and logs that in the history", () => {
    expect(ask('urlClose_task.php', copied.USR, { complaint_no: COMPLAINT_NO })).toContain('"error"');
    expect(ask('getOtp_url.php', copied.USR, { complaint_no: COMPLAINT_NO })).toContain('"error"');
    expect(ask('urlClose_task.php', ALLOCATE_TO, { complaint_no: COMPLAINT_NO })).toContain('"success"');
    expect(task.CLOSE_USR).toBe(ALLOCATE_TO);
    expect(company.entries.at(-1)).toMatchObject({ COMPLAINT_NO, USR: ALLOCATE_TO, FOLLOWACTION: 'CLOSE' });
  });

  it("sends messages only to the task's people", () => {
    const notices = [task.PHONE, '9000000001', stranger.PHONE].map(PHONE => ({
      NAME: USR,
      PHONE,
      MSG: 'Closed',
    }));
    ask('urlWhatappMsg.php', USR, { arr: notices });
    expect(data.outbox.map(({ to }) => to)).toEqual([task.PHONE]);
  });
});
