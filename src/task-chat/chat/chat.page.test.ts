import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { of, Subject, throwError } from 'rxjs';
import { SaveReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../../shared/overlays.service';
import { ChatMessageRow } from '../records';
import { downloadSheet } from '../../shared/report-file';
import { ChatPage } from './chat.page';

const modal = vi.fn();
const line = (SNO: string): ChatMessageRow => ({ SNO, CALLNO: 'T', FROM_USR: 'AMIT', REMARK: 'Ready?', ENTRYTM: '' });

function newPage() {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      { provide: NavController, useValue: { back: vi.fn(), navigateRoot: vi.fn() } },
      { provide: Overlays, useValue: { modal } },
    ],
  });
  const user = TestBed.inject(UserService);
  const answer = new Subject<SaveReply>();
  const sendchat = vi.fn(() => answer);
  Object.assign(user, {
    varUsr: 'RAVI',
    sendchat,
    getchat: () => of([]),
    showtoast: vi.fn(),
    internetchecker: vi.fn(),
  });
  const page = TestBed.runInInjectionContext(() => new ChatPage());
  return { page, user, answer, sendchat };
}

describe('sending a message', () => {
  it('saves it once, and keeps what the user typed and quoted meanwhile', async () => {
    const { page, answer, sendchat } = newPage();
    page.msg = 'first';
    page.quote(line('1'));
    const sent = page.sendmsg();
    void page.sendmsg();
    page.msg = 'first, and more';
    page.quote(line('2'));
    answer.next({ status: 'success' });
    await sent;
    expect(sendchat).toHaveBeenCalledTimes(1);
    expect([page.msg, page.reply_sno, page.called_once]).toEqual(['first, and more', '2', 'N']);
  });

  it.each([
    ['success', '', ''],
    ['error', 'first', '1'],
  ])('leaves the box after "%s" as "%s"', async (status, msg, sno) => {
    const { page, answer } = newPage();
    page.msg = 'first';
    page.quote(line('1'));
    const sent = page.sendmsg();
    answer.next({ status });
    await sent;
    expect([page.msg, page.reply_sno, page.called_once]).toEqual([msg, sno, 'N']);
  });
});

describe('the task modal over the chat', () => {
  it('ends the chat of a task that it closed, and brings a reopened one back', async () => {
    const { page, user } = newPage();
    modal.mockResolvedValueOnce({ task_list: { FOLLOWACTION: 'CLOSE' } });
    await page.createNewTask2({});
    expect(user.navCtrl.back).toHaveBeenCalled();
    expect(user.refresh_newtask).toBe('Y');
    page['my_arr'] = [{ FOLLOWACTION: 'CLOSE' }];
    modal.mockResolvedValueOnce({ task_list: { FOLLOWACTION: 'TASK', FOLLOWUPDT: '05-JAN-2026' } });
    await page.createNewTask2({});
    expect(page['my_arr'][0]).toMatchObject({ FOLLOWACTION: 'TASK', FOLLOWDT: '05-JAN-2026' });
    expect(page['task_status']).toBe('TASK');
  });
});

describe('a report', () => {
  it.each([
    ['task-1.xlsx', undefined],
    ['../server.json', 'Some error occurred in service'],
    [{ MESSAGE: 'No rows' }, 'No rows'],
  ])('downloads only a plain file name: %s', async (answer, told) => {
    const { user } = newPage();
    const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => undefined);
    click.mockClear();
    await downloadSheet(user, of(answer));
    expect(click).toHaveBeenCalledTimes(told ? 0 : 1);
    if (told) expect(user.showtoast).toHaveBeenCalledWith(told);
  });

  it('tells a failed call', async () => {
    const { user } = newPage();
    await downloadSheet(
      user,
      throwError(() => new Error()),
    );
    expect(user.internetchecker).toHaveBeenCalled();
  });
});
