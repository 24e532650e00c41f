import { read, utils } from '@e965/xlsx';
import { throwError } from 'rxjs';
import { panelBench } from '../../../tests/panel-bench';
import { getFormatDt, inputDate } from '../../platform/dates';
import { UserService } from '../../session/user/user.service';

const day = 86_400_000;
const today = getFormatDt(Date.now());

describe('a panel', () => {
  let server: ReturnType<typeof as>['server'];
  let user: UserService;
  const { as, open, settle, page, texts, press, fill, dismiss, modal } = panelBench();

  beforeEach(() => ({ server, user } = as('TASK')));

  it('filters the follow-ups by a range of days, even with one end empty', async () => {
    user.followlistfilter = [{ CDAYS: '12' }, { CDAYS: '3' }];
    await open('Filter Followup');
    expect(texts('.field')).toEqual(['Start Day - (3)', 'To Date - (12)']);
    await fill('Start Day', '4');
    await press('Done');
    expect(dismiss).toHaveBeenCalledWith({ startno: 4, endno: undefined });
  });

  it.each([
    [['Assign Tasks', 'Not Allocated Tasks'], { type: 'ASSIGN TASK', value: 'NOT ALLOCATED' }],
    [['Open/Closed Tasks', 'Close Tasks'], { type: 'OPEN CLOSED TASK', value: 'CLOSE' }],
    [['Above Target Date', 'Done'], { type: 'ABOVE TARGET', value: 1 }],
    [['Near Target Date', 'Done'], { type: 'NEAR TARGET', value: 1 }],
    [["Today's Task"], { type: 'TODAY TARGET', value: '' }],
    [['Filter By date', 'Done'], { type: 'FILTER DATE', fdt: '2026-03-05', tdt: undefined }],
  ])('filters the project board by %j', async (buttons, result) => {
    await open('PROJECT DATA FILTER', { fd_fdt: '05-MAR-2026', td_tdt: '' });
    for (const button of buttons) await press(button);
    expect(dismiss.mock.calls).toEqual([[[result]]]);
  });

  it('lets only administrators choose whose expenses they see', async () => {
    const range = { type: 'EXP FILTER DATE', from: today, to: today };
    user.agent_dealer = 'ADMIN';
    modal.mockResolvedValue({ USR: 'AMIT' });
    await open('EXPCONSOLE DATA FILTER');
    page().querySelector('input')?.click();
    await settle();
    await press('Done');
    expect(dismiss).toHaveBeenCalledWith([{ ...range, user: 'AMIT' }]);
    for (const [role, panel] of [
      ['AGENT', 'EXPCONSOLE DATA FILTER'],
      ['ADMIN', 'TASK STATUS DATA FILTER'],
    ]) {
      user.agent_dealer = role;
      await open(panel);
      expect(texts('.field')).toEqual([`From Date${today}`, `To Date${today}`]);
      await press('Done');
      expect(dismiss).toHaveBeenCalledWith([{ ...range, user: 'ALL' }]);
    }
  });

  it('moves a target date once, and stays open if the server refuses or fails', async () => {
    const target = Date.now() + 9 * day;
    const move = async (): Promise<void> => {
      user.dx_list = { SNO: '1', TARGET_DATE: '01-MAR-26' } as object;
      await open('Change Target date');
      await fill('New Target Date', inputDate(target));
      const form = page().querySelector('form');
      form?.dispatchEvent(new Event('submit'));
      form?.dispatchEvent(new Event('submit'));
      await vi.waitFor(() => expect(user.showtoast).toHaveBeenCalled());
    };
    await move();
    expect(dismiss.mock.calls).toEqual([[[{ status: 'SUCCESS', target: getFormatDt(target) }]]]);
    expect(server.asked).toEqual(['savetargetdate.php']);
    expect(server.company.visits[0].TARGET_DT).toBe(getFormatDt(target));

    ({ server, user } = as('TASK', 'RAVI'));
    await move();
    expect(user.showtoast).toHaveBeenCalledWith('Only an administrator can move a target date.');

    vi.mocked(user.showtoast).mockClear();
    user.savetargetdt = () => throwError(() => new Error('offline'));
    await move();
    expect(user.showtoast).toHaveBeenCalledWith('Please Try again Later.');
    expect(dismiss).not.toHaveBeenCalled();
  });

  it('returns the dates of a leave once both are chosen', async () => {
    user.gentbl_online_data = [{ TYPE: 'LEAVE MIN DATE', NAME: '3' }];
    await open('LEAVE_DATE');
    await press('Save');
    expect(user.showtoast).toHaveBeenCalledWith('Select From date');
    await fill('From date', inputDate(Date.now() - 3 * day));
    await fill('To date', inputDate(Date.now()));
    await press('Save');
    expect(dismiss.mock.calls).toEqual([
      [[{ type: 'MARK LEAVE', from: getFormatDt(Date.now() - 3 * day), to: today }]],
    ]);
  });

  it('shows the latest details of a task', async () => {
    user.urlData = [{ ALLOCATE_TO: 'AMIT' }, { ALLOCATE_TO: 'SUNIL', FOLLOW_USER: ['MEENA', 'RAVI'], CLOSE_DT: today }];
    await open('TASK DETAILS');
    expect(texts('p, .closed')).toEqual(['To : SUNIL', 'By :', 'CC : MEENA, RAVI', `Closed : ${today}`]);
  });

  it("proposes a complaint's bill, then approves the stored proposal", async () => {
    ({ server, user } = as('COMPLAINT'));
    const [row] = server.company.visits;
    user.verify_list = row;
    // This company needs no customer's code to close complaints.
    server.company.settings = server.company.settings.filter(({ TYPE }) => TYPE !== 'COMPLAINT_CLOSE_OTP');
    await open('Verify & Close');
    await fill('Parts Used', 'Seal & 2 bolts');
    await press('Save');
    expect(user.showtoast).toHaveBeenCalledWith('Please Enter Amount Proposed');
    await fill('Amount Proposed', '1450');
    await fill('Remarks', 'Worn');
    await press('Save');
    await vi.waitFor(() => expect(dismiss).toHaveBeenCalled());

    const bill = await new Promise<{ info?: object[] }>(done =>
      user.billclose_val(row.COMPLAINT_NO ?? '', row.BILLCLOSE_TYPE ?? '').subscribe(done),
    );
    user.verify_close_list = bill.info as typeof user.verify_close_list;
    await open('Verify & Close');
    await press('Bill Proposed');
    expect(page().querySelector('textarea')).toMatchObject({ value: 'Seal & 2 bolts', readOnly: true });
    expect(texts('.main-action')).toEqual([]);
    await press('Bill Approved');
    await fill('Amount Approved', '1400');
    await fill('Remarks', 'Agreed');
    await press('Save');
    const remarks = { 'Approved Remark': 'Agreed', 'Proposed Remark': 'Worn' };
    await vi.waitFor(() =>
      expect(dismiss).toHaveBeenCalledWith({ status: 'success', bill_type: 'Bill Approved', ...remarks }),
    );
    expect(row).toMatchObject({ PARTS_USED: 'Seal & 2 bolts', AMT_PROPOSED: '1450', AMT_APPROVED: '1400' });
  });

  it('sends the missing fields of a proposal as empty texts', async () => {
    const approve = vi.spyOn(user, 'verifclose');
    Object.assign(user, { verify_list: {}, verify_close_list: [{ BILL_TYPE: 'BILL RAISED', PARTS_USED: null }] });
    await open('Verify & Close');
    await fill('Amount Approved', '1400');
    await fill('Remarks', 'Agreed');
    await press('Save');
    expect(approve.mock.lastCall?.[0]).toContain('&PARTS_USED=&AMT_PROPOSED=&');
  });

  it('downloads the parties of a state', async () => {
    const download = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
    user.stationlist = server.company.stations.map(station => ({ ...station }));
    await open('PARTYEXCEL', { user_list: [{ ENTUSR: 'RAVI' }] });
    await fill('From Date', '2026-03-05');
    await press('Download Excel');
    expect(user.showtoast).toHaveBeenCalledWith('Select To date');
    await fill('From Date', '');
    modal.mockResolvedValue([{ STATE: 'Maharashtra' }]);
    page().querySelectorAll<HTMLElement>('app-pick-field input')[1].click();
    await settle();
    const states = [...new Set(server.company.stations.map(({ STATE }) => STATE))].map(STATE => ({ STATE }));
    expect(modal).toHaveBeenCalledWith('lists', expect.objectContaining({ pageLabel: 'Select State', list: states }));
    await press('Download Excel');
    await vi.waitFor(() => expect(dismiss).toHaveBeenCalledWith(undefined));

    const address = (download.mock.contexts[0] as HTMLAnchorElement).href;
    const file = server.data.files.get(new URL(address).searchParams.get('file') ?? '');
    const book = read(file, { type: 'buffer' });
    const rows = utils.sheet_to_json<{ State: string }>(book.Sheets[book.SheetNames[0]]);
    expect(rows).toHaveLength(server.company.parties.filter(({ STATE }) => STATE === 'Maharashtra').length);
    expect(new Set(rows.map(({ State }) => State))).toEqual(new Set(['Maharashtra']));
  });

  it.each([
    ['VODASH_MORE', 'android', ['Tags', 'Follow-Up Type', 'Today', 'Week', 'Month']],
    ['VODASH_MORE', 'core', []],
    ['VODASH_DAYOPT', 'core', ['Today', 'Week', 'Month']],
    ['VODASH_FLTOPT', 'core', ['Tags', 'Follow-Up Type']],
  ])('offers the analysis options of %s on %s', async (panel, platform, options) => {
    user.varplatform = platform;
    await open(panel);
    expect(texts('button')).toEqual(options);
    await press('Week');
    expect(dismiss.mock.calls).toEqual(options.includes('Week') ? [[[{ VAL: 'W' }]]] : []);
  });

  it.each([
    ['TASK', 'ALL'],
    ['COMPLAINT', 'SINGLE'],
  ])('in the %s edition switches the task view back to Open', async (edition, VAL1) => {
    ({ server, user } = as(edition));
    await open('VODASH_MORE', { TASK_MODE: 'CLOSED', TASK_INSTANCE: 'ALL' });
    page().querySelector<HTMLInputElement>('input:not(:checked)')?.click();
    expect(dismiss.mock.calls).toEqual([[[{ VAL: 'OPENED', VAL1 }]]]);
  });
});
