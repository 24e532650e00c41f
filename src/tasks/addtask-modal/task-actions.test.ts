import { HttpInterceptorFn, HttpResponse, provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { of, throwError } from 'rxjs';
import { GentblRow, VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { ComplaintRules } from '../../shared/task/complaint-rules';
import { TaskActions } from './task-actions';

/** The responses of each script, in order; the last one is repeated. `undefined` simulates a network failure. */
type Answers = Record<string, unknown[]>;

const saved = { status: 'Success', message: 'Saved', rows: 1, indbl: 'TSK-RAVI-9', sno: '9', blno: '9' };
const yes = [[{ NAME: 'YES' }]];
const complaint: VisitRow = {
  SNO: '4',
  COMPLAINT_NO: 'COM-RAVI-4',
  CURRENTCALL_TYPE: 'Complaint',
  USR: 'RAVI',
  PARTY: 'Lotus Traders',
  REMARKS: 'Fix pump',
  ALLOCATE_TO: 'AMIT',
  FOLLOWACTION: 'TASK',
};

function start(answers: Answers, state: object = {}, task_list?: VisitRow) {
  const asked: string[] = [];
  const bodies: Record<string, URLSearchParams> = {};
  const stored = { 'getvisitbysno.php': [[task_list]] };
  const answer: HttpInterceptorFn = ({ url, body: sent }) => {
    const script = url.slice(url.lastIndexOf('/') + 1).split('?')[0];
    asked.push(script);
    bodies[script] = new URLSearchParams(String(sent));
    const left = { ...stored, ...answers }[script] ?? [{ STATUS: 'success' }];
    const body = left.length > 1 ? left.shift() : left[0];
    return body ? of(new HttpResponse({ body: JSON.stringify(body) })) : throwError(() => new Error('no network'));
  };
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([answer])),
      provideIonicAngular(),
      ComplaintRules,
      TaskActions,
      UnsavedForm,
    ],
  });
  const user = TestBed.inject(UserService);
  const alert = { present: async () => undefined, onDidDismiss: async () => ({ role: 'yes' }) };
  const toasts: string[] = [];
  Object.assign(user, { varUsr: 'RAVI', app_type: 'TASK', ...state });
  Object.assign(user, {
    alertCtrl: { create: vi.fn(async () => alert) },
    showtoast: (text: string) => toasts.push(text),
    showLoading_msg: async () => undefined,
    dismiss: async () => undefined,
    internetchecker: vi.fn(),
    sendEmail: vi.fn(),
  });
  const actions = TestBed.inject(TaskActions);
  actions.start(task_list ? { called_from: 'ALL', task_list } : { called_from: 'MAIN_TASK' });
  const finished: boolean[] = [];
  actions.finish = async action => void finished.push(await action);
  const fillIn = () => Object.assign(actions.task, { party: 'Lotus Traders', remark: 'Fix', allocate_to: 'AMIT' });
  const times = (script: string): number => asked.filter(name => name === script).length;
  return { actions, user, toasts, times, fillIn, finished, bodies };
}

const position = vi.fn();
Object.defineProperty(navigator, 'geolocation', { configurable: true, value: { getCurrentPosition: position } });
const found = (done: PositionCallback) => done({ coords: { latitude: 28.6, longitude: 77.2 } } as GeolocationPosition);
const refused = (_: unknown, failed: PositionErrorCallback) =>
  failed({ message: 'denied' } as GeolocationPositionError);

describe('saving a task', () => {
  beforeEach(() => void position.mockReset().mockImplementation(found));

  it('runs once, and hands the saved task to the opener', async () => {
    const { actions, times, fillIn, user } = start({ 'visitat_task.php': [saved] });
    fillIn().followup_usr = 'MEENA,SUNIL';
    expect(await Promise.all([actions.saveVisit(), actions.saveVisit()])).toEqual([true, false]);
    expect(times('visitat_task.php')).toBe(1);
    expect(actions.list.tasks_grid).toMatchObject({ tskno: 'TSK-RAVI-9', sno: '9', followup: 'MEENA,SUNIL,' });
    expect(user.sendEmail).toHaveBeenCalledWith(expect.objectContaining({ task_no: 'TSK-RAVI-9' }), 'AMIT', 'TASK');
  });

  it.each([
    ['the server refuses', { status: 'Error', message: 'No.' }, ['No.'], 0],
    ['nothing was written', { ...saved, rows: 0 }, ['Saved'], 0],
    ['the response has no status', { message: 'Hm.' }, ['Hm.'], 0],
    ['the network fails', undefined, [], 1],
  ])('leaves the form open for another try when %s', async (_, answer, shown, banners) => {
    const { actions, toasts, fillIn, user, finished, bodies } = start({ 'visitat_task.php': [answer, saved] });
    fillIn();
    expect(await actions.saveVisit()).toBe(false);
    const key = bodies['visitat_task.php'].get('SAVE_KEY');
    expect([toasts, vi.mocked(user.internetchecker).mock.calls.length]).toEqual([shown, banners]);
    expect(actions.list.tasks_grid).toBeUndefined();
    // Retry in the banner saves the task and closes the form as well.
    await (vi.mocked(user.internetchecker).mock.lastCall?.[0] ?? (() => actions.finish(actions.saveVisit())))();
    expect(finished).toEqual([true]);
    // By the same key, the server finds a task that it has stored already.
    expect(bodies['visitat_task.php'].get('SAVE_KEY')).toBe(key ?? 'a key');
  });

  it('finishes before the addresses are loaded, then notifies users once', async () => {
    const { actions, user, times, bodies, fillIn } = start({ 'visitat_task.php': [saved] });
    let reach: (rows: GentblRow[]) => void = () => undefined;
    const addresses = new Promise<GentblRow[]>(done => (reach = done));
    Object.assign(user, { companyList: () => addresses });
    fillIn();
    expect(await actions.saveVisit()).toBe(true);
    actions.task.remark = 'Something else';
    reach([{ NAME: 'AMIT', EXPTYP: 'W', PRODCONS: '9811' }]);
    await vi.waitFor(() => expect(bodies['task_wmsg.php'].get('arr')).toContain('Task : *Fix*'));
    expect(times('task_wmsg.php')).toBe(1);
  });

  it('retries the position before it refuses to save without one', async () => {
    position.mockImplementationOnce(refused).mockImplementationOnce(refused);
    const { actions, toasts, fillIn } = start({ 'visitat_task.php': [saved] }, { allowed_gpssave: 'Y' });
    fillIn();
    expect(await actions.saveVisit()).toBe(false);
    expect(toasts).toEqual(['Location not available']);
    expect(await actions.saveVisit()).toBe(true);
  });

  it('never reads the position of users who may save without it', async () => {
    const { actions, fillIn } = start({ 'visitat_task.php': [saved] }, { allowed_withoutgps: 'Y' });
    fillIn();
    expect(await actions.saveVisit()).toBe(true);
    expect(position).not.toHaveBeenCalled();
  });
});

describe('changing a task that colleagues also change', () => {
  const row = { ...complaint, COMPLAINT_NO: 'TSK-RAVI-4', CURRENTCALL_TYPE: '', FOLLOWDT: '05-JAN-2026' };
  const colleagues = { ...row, ALLOCATE_TO: 'MEENA', REMARKS: 'Fix both pumps', FOLLOW_TM: '14:30:00' };

  it('saves the edited fields, and keeps what colleagues have changed', async () => {
    const answers = { 'getvisitbysno.php': [[row], [colleagues]], 'visitat_task.php': [undefined, saved] };
    const { actions, bodies } = start(answers, { allowed_withoutgps: 'Y' }, row);
    await new Promise(done => setTimeout(done));
    actions.task.remark = 'Fix pump today';
    expect(await actions.saveVisit()).toBe(false);
    const sent = () => ['REMARKS', 'ALLOCATE_TO', 'FOLLOWTM'].map(key => bodies['visitat_task.php'].get(key));
    expect(sent()).toEqual(['Fix pump today', 'MEENA', '14:30:00']);
    // The response got lost, so the server may have stored the change: undoing it has to be sent as well.
    actions.task.remark = 'Fix pump';
    expect(await actions.saveVisit()).toBe(true);
    expect(sent()).toEqual(['Fix pump', 'MEENA', '14:30:00']);
  });

  it('keeps the remarks of colleagues below a corrected description', async () => {
    const remarked = { ...row, REMARKS: `${row.REMARKS}\nNo key` };
    const answers = { 'getvisitbysno.php': [[row], [remarked]], 'visitat_task.php': [saved] };
    const { actions, bodies } = start(answers, { allowed_withoutgps: 'Y' }, row);
    await new Promise(done => setTimeout(done));
    actions.task.remark = 'Fix both pumps';
    expect(await actions.saveVisit()).toBe(true);
    expect(bodies['visitat_task.php'].get('REMARKS')).toBe('Fix both pumps\nNo key');
  });

  it.each([
    ['a new line only once', 'Leaks', 'Leaks\nMine', 'Leaks\nMine', 'Leaks\nMine', 'Leaks\nMine'],
    ['a new line before a colleague’s', 'Leaks', 'Leaks\nMine', 'Leaks\nMine\nHis', 'Leaks\nMine', 'Leaks\nMine\nHis'],
    ['the correction of a new line', 'Leaks', 'Leaks\nMine', 'Leaks\nMine', 'Leaks\nBetter', 'Leaks\nBetter'],
    ['no new line that was deleted again', 'Leaks', 'Leaks\nMine', 'Leaks\nMine\nHis', 'Leaks', 'Leaks\nHis'],
    ['a new line that never arrived', 'Leaks', 'Leaks\nMine', 'Leaks\nHis', 'Leaks\nMine', 'Leaks\nMine\nHis'],
    ['no old line that was deleted', 'Leaks\nOld', 'Leaks', 'Leaks\nOld', 'Leaks', 'Leaks'],
  ])('after a lost response, saves %s', async (_, held, sent, stored, typed, saves) => {
    const [before, now] = [held, stored].map(REMARKS => [{ ...row, REMARKS }]);
    const answers = { 'getvisitbysno.php': [before, before, now], 'visitat_task.php': [undefined, saved] };
    const { actions, bodies } = start(answers, { allowed_withoutgps: 'Y' }, before[0]);
    await new Promise(done => setTimeout(done));
    actions.task.remark = sent;
    expect(await actions.saveVisit()).toBe(false);
    actions.task.remark = typed;
    expect(await actions.saveVisit()).toBe(true);
    expect(bodies['visitat_task.php'].get('REMARKS')).toBe(saves);
  });

  it.each([
    ['was closed', [{ ...row, FOLLOWACTION: 'CLOSE' }], 'This record was closed meanwhile. Nothing was saved.'],
    ['was reassigned', [], 'This was given to a colleague meanwhile. Nothing was saved.'],
  ])('says that the task %s, and keeps the typed text', async (_, now, told) => {
    const answers = { 'getvisitbysno.php': [[row], now] };
    const { actions, toasts, times } = start(answers, { allowed_withoutgps: 'Y' }, row);
    await new Promise(done => setTimeout(done));
    actions.task.remark = 'Fix pump today';
    expect(await actions.saveVisit()).toBe(false);
    expect([toasts, times('visitat_task.php'), actions.task.remark]).toEqual([[told], 0, 'Fix pump today']);
  });

  it('opens the stored task, not the outdated row of the list', async () => {
    const closed = { ...colleagues, FOLLOWACTION: 'CLOSE', CLOSE_USR: 'AMIT' };
    const { actions } = start({ 'getvisitbysno.php': [[closed]] }, {}, row);
    await vi.waitFor(() => expect(actions.task).toMatchObject({ closed_by: 'AMIT', remark: 'Fix both pumps' }));
    expect(actions.disable_input_change).toBe(true);
  });
});

describe('closing a complaint', () => {
  const closing = {
    'close_checkin.php': [{ STATUS: 'success', MESSAGE: 'Closed' }],
    'getOtp.php': [[{ STATUS: 'no' }]],
  };

  it.each([
    ['fails if the company’s settings can’t be loaded', [undefined], [0, 0]],
    ['sends the customer a code once the settings are loaded', [undefined, ...yes], [1, 0]],
    ['needs no code if the company wants none', [[{ NAME: 'NO' }]], [0, 1]],
  ])('%s', async (_, settings, expected) => {
    const phone = [{ STATUS: 'success', DATA: [{ PHONE: '9811' }] }];
    const answers = { ...closing, 'compdet_gentbl.php': [...settings], 'complainant_phno.php': phone };
    const { actions, times, user } = start(answers, {}, { ...complaint });
    await new Promise(done => setTimeout(done));
    const done = await actions.close_task();
    expect([times('getOtp.php'), times('close_checkin.php')]).toEqual(expected);
    expect([done, actions.list.outcome]).toEqual(expected[1] ? [true, 'CLOSED'] : [false, undefined]);
    expect(vi.mocked(user.internetchecker).mock.calls.length).toBe(settings.length === 1 && !settings[0] ? 1 : 0);
  });

  it('uses the task as the server has it, not the edited form', async () => {
    const phone = [{ STATUS: 'success', DATA: [{ PHONE: '9811' }] }];
    const answers = { ...closing, 'compdet_gentbl.php': [...yes], 'complainant_phno.php': phone };
    const { actions, times } = start(answers, {}, { ...complaint });
    Object.assign(actions.task, { calltype: 'Service', complaint_no: 'SRV-RAVI-5', party: 'Adel Traders' });
    await actions.close_task();
    expect([times('getOtp.php'), times('close_checkin.php')]).toEqual([1, 0]);
  });

  it('asks only one question if the button is tapped twice', async () => {
    const { actions, user, times } = start(
      closing,
      {},
      { ...complaint, COMPLAINT_NO: 'TSK-RAVI-4', CURRENTCALL_TYPE: '' },
    );
    expect(await Promise.all([actions.close_task(), actions.close_task()])).toEqual([true, false]);
    expect([vi.mocked(user.alertCtrl.create).mock.calls.length, times('close_checkin.php')]).toEqual([1, 1]);
  });

  it('notifies the customer only if the company wants that', async () => {
    for (const [wish, messages] of [
      ['YES', 1],
      ['NO', 0],
    ]) {
      const phone = [{ STATUS: 'success', DATA: [{ PHONE: '9811' }] }];
      const settings = [[{ NAME: 'NO' }], [{ NAME: wish }]];
      const answers = { ...closing, 'compdet_gentbl.php': settings, 'complainant_phno.php': phone };
      const { actions, times } = start(answers, { companyList: async () => [] }, { ...complaint });
      expect(await actions.close_task()).toBe(true);
      await new Promise(done => setTimeout(done));
      expect(times('task_wmsg.php')).toBe(messages);
    }
  });
});

it('keeps a task unlocked if reopening fails, and retries without a question', async () => {
  const replies = [
    { STATUS: 'error', MESSAGE: 'Not today.' },
    { STATUS: 'SUCCESS', MESSAGE: 'Task opened.' },
  ];
  const closed = { ...complaint, COMPLAINT_NO: 'TSK-RAVI-4', CURRENTCALL_TYPE: 'Service', FOLLOWACTION: 'CLOSE' };
  const { actions, user } = start({ 'opencheckin.php': replies }, {}, closed);
  expect(actions.disable_input_change).toBe(true);
  expect(await actions.confirmOpenTask()).toBe(false);
  expect([actions.disable_input_change, actions.task.follow_action]).toEqual([false, 'CLOSE']);
  expect(await actions.confirmOpenTask()).toBe(true);
  expect(user.alertCtrl.create).toHaveBeenCalledTimes(1);
  expect(actions.list.outcome).toBe('OPENED');
});
