import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { of, Subject, take, throwError } from 'rxjs';
import { SaveReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { ComplaintSettings } from '../../shared/task/complaint-settings';
import { Overlays } from '../../shared/picker/overlays.service';
import { ChatMessageRow } from '../records';
import { downloadSheet } from '../../shared/report/report-file';
import { ChatPage } from './chat.page';

const modal = vi.fn();
const line = (SNO: string): ChatMessageRow => ({ SNO, CALLNO: 'T', FROM_USR: 'AMIT', REMARK: 'Ready?', ENTRYTM: '' });

function newPage() {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      { provide: NavController, useValue: { back: vi.fn(), navigateRoot: vi.fn() } },
      { provide: Overlays, useValue: { modal } },
      ComplaintSettings,
    ],
  });
  const user = TestBed.inject(UserService);
  const answer = new Subject<SaveReply>();
  const sendchat = vi.fn((_: string) => answer.pipe(take(1)));
  Object.assign(user, {
    varUsr: 'RAVI',
    sendchat,
    getchat: () => of([]),
    showtoast: vi.fn(),
    internetchecker: vi.fn(),
    sendEmailR: vi.fn(),
    p_service: () => of({ STATUS: 'success', MESSAGE: [] }),
  });
  const page = TestBed.runInInjectionContext(() => new ChatPage());
  return { page, user, answer, sendchat };
}

/** The text and the save key of each message that was sent. */
const sent = (sendchat: { mock: { calls: string[][] } }) =>
  sendchat.mock.calls.map(([body]) => {
    const values = new URLSearchParams(body);
    return [(JSON.parse(values.get('data') ?? '') as { REMARK: string }).REMARK, values.get('SAVE_KEY')];
  });

it('opens an empty thread if the server returns null', () => {
  const { page, user } = newPage();
  Object.assign(user, { getchat: () => of(null) });
  page.getmsg();
  expect(page['state']).toBe('LOADED');
});

it('marks messages as read once the screen is unlocked, even during a search', async () => {
  const { page, user } = newPage();
  const scripts = vi.fn((_: string) => of({ STATUS: 'success' }));
  const getchat = vi.fn(() => of([{ dt: '05-JAN-2026', data: [line('1')] }]));
  Object.assign(user, { p_service: scripts, getchat, p_getvisitbysno: () => of([]) });
  let isSeen = false;
  Object.defineProperty(page, 'isSeen', { get: () => isSeen });
  page['searching_chat'] = true;
  page.getmsg();
  expect(scripts).not.toHaveBeenCalled();
  isSeen = true;
  page['onShown']();
  await vi.waitFor(() => expect(scripts.mock.calls.map(([script]) => script)).toContain('read_status.php'));
  // During the search the thread isn't reloaded, which would clear the hits.
  expect(getchat).toHaveBeenCalledTimes(1);
  page.close_chat_search();
  expect(getchat).toHaveBeenCalledTimes(2);
});

it.each([
  ['YES', ''],
  ['NO', '1'],
])('quotes reminders only if customers get no messages (setting: %s)', (communication, quoted) => {
  const { page } = newPage();
  page.complaintno = 'COM-RAVI-1';
  page['settings'].communication = communication;
  page.quote({ ...line('1'), REMARK: 'AMIT has set a reminder He owes us for RAVI' });
  expect(page.reply_sno).toBe(quoted);
});

describe('sending a message', () => {
  it('saves it once, and keeps text and quotes added meanwhile', async () => {
    const { page, answer, sendchat } = newPage();
    page.msg = 'first';
    page.quote(line('1'));
    const sending = page.sendmsg();
    void page.sendmsg();
    page.msg = 'first, and more';
    page.quote(line('2'));
    await Promise.resolve();
    answer.next({ status: 'success' });
    await sending;
    expect(sendchat).toHaveBeenCalledTimes(1);
    expect([page.msg, page.reply_sno, page.called_once]).toEqual(['first, and more', '2', 'N']);
    // The next message is a record of its own.
    void page.sendmsg();
    await vi.waitFor(() => expect(sendchat).toHaveBeenCalledTimes(2));
    expect(new Set(sent(sendchat).map(([, key]) => key)).size).toBe(2);
  });

  it.each([
    ['success', '', '', []],
    ['error', 'first', '1', [['Not now.']]],
  ])('after the status "%s", leaves "%s" in the message box', async (status, msg, sno, told) => {
    const { page, user, answer } = newPage();
    page.msg = 'first';
    page.quote(line('1'));
    const sending = page.sendmsg();
    await Promise.resolve();
    answer.next({ status, message: 'Not now.' });
    await sending;
    expect([page.msg, page.reply_sno, page.called_once]).toEqual([msg, sno, 'N']);
    expect(vi.mocked(user.showtoast).mock.calls).toEqual(told);
  });

  it('shows how colleagues have changed the task meanwhile', async () => {
    const { page, user, answer } = newPage();
    const task = { USR: 'RAVI', ALLOCATE_TO: 'MEENA', FOLLOWACTION: 'CLOSE' };
    user.p_getvisitbysno = () => of([task]) as never;
    page.msg = 'first';
    const sending = page.sendmsg();
    await Promise.resolve();
    answer.next({ status: 'success' });
    await sending;
    // A text typed now can't be sent any more, but stays until the user leaves.
    page.msg = 'second';
    await vi.waitFor(() => expect([page['canWrite'], page.allocated_to]).toEqual([false, 'MEENA']));
    expect([page.msg, page.mayBeLeft()]).toEqual(['second', 'ask']);
  });

  it('waits in a complaint until the company’s settings are loaded', async () => {
    const { page, user, sendchat } = newPage();
    page.complaintno = 'COM-RAVI-1';
    page.msg = 'He pays late';
    const asked = vi.spyOn(user, 'get_gentfield').mockReturnValue(throwError(() => new Error()));
    await page.sendmsg();
    expect([sendchat.mock.calls.length, page.msg]).toEqual([0, 'He pays late']);
    expect(user.internetchecker).toHaveBeenCalled();
    asked.mockReturnValue(of([{ NAME: 'NO' }]));
    void page.sendmsg();
    await vi.waitFor(() => expect(sendchat).toHaveBeenCalledTimes(1));
  });

  it('allows a reminder notice meanwhile, and retries it with the same save key', async () => {
    const { page, answer, sendchat, user } = newPage();
    page.msg = 'typed';
    void page.sendmsg();
    Object.assign(page['remind'], { REMARKS: 'Call', BYUSR: 'RAVI' });
    page['reminderSet']('Set.');
    await vi.waitFor(() => expect(sendchat).toHaveBeenCalledTimes(2));
    answer.next({ status: 'error' });
    await vi.waitFor(() => expect(user.lacksAnswers).toBe(true));
    user.retryFailed();
    await vi.waitFor(() => expect(sendchat).toHaveBeenCalledTimes(3));
    const [message, told, again] = sent(sendchat);
    expect([message[0], page.msg, told[0]]).toEqual(['typed', 'typed', expect.stringContaining('Call for RAVI')]);
    expect(again).toEqual(told);
    expect(told[1]).not.toBe(message[1]);
  });
});

it('says why a thread is refused, and blocks new messages', () => {
  const { page, user } = newPage();
  user.getchat = () => of({ status1: 'No access', message: 'This task is not yours.' }) as never;
  page.getmsg();
  expect([page['state'], page['refusal'], page['canWrite']]).toEqual(['REFUSED', 'This task is not yours.', false]);
});

it('opens no dialog for a complaint whose chat was closed meanwhile', async () => {
  const { page, user } = newPage();
  const types = new Subject<object>();
  user.servicecall = () => types as never;
  modal.mockClear();
  const asking = page.MainTyp();
  TestBed.resetTestingModule();
  types.next({ DATA: [{ FIELDNM: 'Repair' }] });
  await asking;
  expect(modal).not.toHaveBeenCalled();
});

describe('the task modal over the chat', () => {
  it('updates the recipient after a save, and ends the chat of a closed task', async () => {
    const { page, user } = newPage();
    const row = { USR: 'RAVI', ALLOCATE_TO: 'AMIT', FOLLOWUP_USER: 'SUNIL,', FOLLOWACTION: 'TASK' };
    user.p_getvisitbysno = () => of([{ ...row, ALLOCATE_TO: 'MEENA', FOLLOWUP_USER: '' }]);
    modal.mockResolvedValueOnce({ outcome: 'SAVED' });
    await page.createNewTask2(row);
    await vi.waitFor(() => expect([page.tousr, page.follow_user]).toEqual(['MEENA', ['MEENA', 'RAVI']]));
    modal.mockResolvedValueOnce({ outcome: 'CLOSED' });
    page.msg = 'half a mess';
    await page.createNewTask2(row);
    expect(page.mayBeLeft()).toBe(true);
    expect(user.navCtrl.back).toHaveBeenCalled();
  });
});

describe('a report', () => {
  it.each([
    ['task-1.xlsx', undefined],
    ['../server.json', 'Some error occurred in service'],
    [{ MESSAGE: 'No rows' }, 'No rows'],
  ])('is downloaded only from a plain file name: %j', async (answer, told) => {
    const { user } = newPage();
    const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => undefined);
    click.mockClear();
    await downloadSheet(user, of(answer));
    expect(click).toHaveBeenCalledTimes(told ? 0 : 1);
    if (told) expect(user.showtoast).toHaveBeenCalledWith(told);
  });

  it('shows the network banner if the request fails', async () => {
    const { user } = newPage();
    await downloadSheet(
      user,
      throwError(() => new Error()),
    );
    expect(user.internetchecker).toHaveBeenCalled();
  });
});
