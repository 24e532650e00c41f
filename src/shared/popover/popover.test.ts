import { Component, inject } from '@angular/core';
import { of, throwError } from 'rxjs';
import { panelBench } from '../../../tests/panel-bench';
import { VisitRow } from '../../session/rows';
import { StorageFailure } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { PanelInputs } from './panel';
import { panels } from './panels';

@Component({ selector: 'app-probe', template: `{{ code }}` })
class ProbeComponent {
  protected readonly code = inject(PanelInputs).OTPTOMATCH;
}

describe('the popover', () => {
  let server: ReturnType<typeof as>['server'];
  let user: UserService;
  const { as, open, settle, page, texts, press, fill, dismiss, modal, panel } = panelBench();

  beforeEach(() => ({ server, user } = as('TASK', 'RAVI')));

  it('keeps its panel and inputs when another panel is requested later', async () => {
    panels.set('PROBE', ProbeComponent);
    await open('PROBE', { OTPTOMATCH: '0457' });
    user.calledfor = 'INFO';
    await settle();
    expect(page().textContent).toBe('0457');
  });

  it('is empty if no panel has exactly the requested name', async () => {
    await open('info');
    expect(page().textContent).toBe('');
  });

  it.each([
    ['Change Mode', { real_app_type: 'OPTION' }, { real_app_type: 'TASK' }],
    ['Logout', { securelogin: 'N' }, { securelogin: 'Y' }],
  ])('offers %s in the main menu only where it is allowed', async (entry, allowed, refused) => {
    Object.assign(user, allowed);
    await open('DASHMENU');
    expect(texts('button')).toContain(entry);
    Object.assign(user, refused);
    await open('DASHMENU');
    expect(texts('button')).not.toContain(entry);
  });

  it('closes with the choice of reminders, and opens the information in a new popover', async () => {
    user.varUsr = 'SALES.HEAD';
    await open('DASHMENU');
    expect(texts('h2')).toEqual(['Sales.head']);
    await press('Reminders');
    expect(dismiss.mock.calls).toEqual([['REMINDERS']]);
    await open('DASHMENU');
    await press('Information');
    expect(dismiss.mock.calls).toEqual([[undefined]]);
    expect(panel).toHaveBeenCalledWith('INFO');
  });

  it.each([
    ['TASK', 'CURRENT CALL TYPE', ['Name', 'Short SEQ'], '&seq=AMC&name=A%26C'],
    ['TASK', 'FOLLOWUP ACTION', ['Name'], '&seq=&name=A%26C'],
    ['MARKETING', 'CURRENT CALL TYPE', ['Name'], '&name=A%26C'],
  ])('in the %s edition adds a value to "%s"', async (edition, type, fields, sent) => {
    ({ server, user } = as(edition));
    user.gentbl_type = type;
    const request = vi.spyOn(user, 'createopt_gen');
    await open('ADD_GENTBL');
    expect(texts('.field')).toEqual(fields);
    await fill('Name', 'A&C ');
    if (fields.includes('Short SEQ')) await fill('Short SEQ', 'AMC');
    await press('Save');
    const SEQ = fields.includes('Short SEQ') ? 'AMC' : '';
    await vi.waitFor(() => expect(dismiss.mock.calls).toEqual([[{ RESULT: 'SUCCESS', TYPE: type, NAME: 'A&C', SEQ }]]));
    expect(request.mock.lastCall?.[0]).toMatch(new RegExp(`^${sent}&`));
    expect(server.company.settings.at(-1)).toMatchObject({ TYPE: type, NAME: 'A&C' });
  });

  it('offers matching states for a new station, and stays open if the server refuses', async () => {
    user.pop_state = ['Delhi', 'Gujarat', 'Rajasthan', 'Gujarat'].map(STATE => ({ STATE }));
    await open('Add Station');
    await fill('Search state', 'RA');
    expect(texts('.matches button')).toEqual(['Gujarat', 'Rajasthan']);
    await press('Rajasthan');
    expect(texts('.matches button')).toEqual([]);
    await fill('Station', 'Jaipur');
    await press('Save');
    await vi.waitFor(() => expect(user.showtoast).toHaveBeenCalledWith('Jaipur is in the list already.'));
    await settle();
    await fill('Station', 'Kota');
    await press('Save');
    await vi.waitFor(() => expect(dismiss.mock.calls).toEqual([['success']]));
    expect(server.company.stations.at(-1)).toEqual({ STATE: 'Rajasthan', STATION: 'Kota' });
  });

  it.each([
    [
      'Add Station',
      { 'Search state': 'Goa', Station: 'Panjim' },
      'STATIONSTATELIST',
      { STATE: 'Goa', STATION: 'Panjim' },
    ],
    ['Add CTG TYPE', { Type: 'Depot' }, 'GENTBL', { DATA: [{ NAME: 'Retailer' }, { NAME: 'Depot' }] }],
  ])('"%s" also updates the list on the device', async (code, typed, key, kept) => {
    const held = { STATIONSTATELIST: [], GENTBL: [{ TYPE: 'WEBDEALER CTG', DATA: [{ NAME: 'Retailer' }] }] };
    await user.storage.set(key, held[key as keyof typeof held]);
    await open(code);
    for (const [label, text] of Object.entries(typed)) await fill(label, text);
    await press('Save');
    await vi.waitFor(() => expect(dismiss.mock.calls).toEqual([['success']]));
    expect(await user.storage.get(key)).toMatchObject([kept]);
  });

  it("closes after a save even if the device's storage is full", async () => {
    await user.storage.set('STATIONSTATELIST', []);
    await open('Add State');
    await fill('State', 'Sikkim');
    vi.spyOn(user.storage, 'set').mockRejectedValue(new StorageFailure());
    await press('Save');
    await vi.waitFor(() => expect(dismiss.mock.calls).toEqual([['success']]));
  });

  it('renames a party only once on a double tap, and reports a failure', async () => {
    ({ server, user } = as('TASK', 'ADMIN'));
    const { PARTY, CODE } = server.company.parties[0];
    Object.assign(user, { old_party: PARTY, r_party_code: CODE });
    await open('Change Party Name');
    await fill('New Party Name', 'Adel & Sons + Co');
    const call = vi.spyOn(user, 'renameparty').mockReturnValueOnce(throwError(() => new Error('offline')));
    await press('Save');
    expect(user.showtoast).toHaveBeenCalledWith('Please Try again later');
    const form = page().querySelector('form');
    form?.dispatchEvent(new Event('submit'));
    form?.dispatchEvent(new Event('submit'));
    await vi.waitFor(() => expect(dismiss).toHaveBeenCalledWith({ status: 'success', party: 'Adel & Sons + Co' }));
    expect(server.asked).toEqual(['renameparty.php']);
    expect(call).toHaveBeenCalled();
    expect(server.company.parties[0].PARTY).toBe('Adel & Sons + Co');
  });

  it.each([
    ['12 AM', '2099-03-06 00:00:00'],
    ['1 AM', '2099-03-06 01:00:00'],
    ['12 PM', '2099-03-06 12:00:00'],
    ['11 PM', '2099-03-06 23:00:00'],
  ])('opens a closed task again for %s', async (hour, followdt) => {
    const task = server.company.visits.find(({ USR, CLOSE_DT }) => USR === 'RAVI' && CLOSE_DT) as VisitRow;
    user.dx_list = { ...task };
    await open('OPEN CHECKIN');
    await press('Update');
    expect(user.showtoast).toHaveBeenCalledWith('Please Enter Followup Date');
    await fill('Date', '2020-03-06');
    await press('Update');
    expect(user.showtoast).toHaveBeenCalledWith('Followup Date can not be before today');
    await fill('Date', '2099-03-06');
    expect(texts('.field')[0]).toBe('Date FRI06-MAR-2099');
    await fill('Time', hour);
    await press('Update');
    await vi.waitFor(() => expect(dismiss.mock.calls).toEqual([[{ action: '', followdt, remarks: '' }]]));
    expect(task).toMatchObject({ FOLLOWACTION: 'TASK', FOLLOWDT: '06-MAR-2099', FOLLOW_TM: followdt.slice(11) });
  });

  it.each([
    ['', [expect.objectContaining({ phone: '981', complaint_no: 'C-7', tm: '09:30:00' })]],
    ['MEENA', []],
  ])('allocates a task and tells only a picked user by SMS (typed "%s")', async (typed, messages) => {
    const task = server.company.visits.find(({ USR }) => USR === 'RAVI') as VisitRow;
    const sms = vi.spyOn(user, 'send_sms_phno').mockReturnValue(of({}));
    user.cust_complaint_show = 'Y';
    user.dx_list = { ...task, CUST_COMPLAINT_NO: 'C-7', DTTM: '05-MAR-2026 09:30:00' };
    modal.mockResolvedValue({ USR: 'AMIT', PHONE: '981' });
    await open('ALLOCATE_TO');
    await press('Update');
    expect(user.showtoast).toHaveBeenCalledWith('Please Select User.');
    page().querySelector('input')?.click();
    await settle();
    if (typed) await fill('User', typed);
    await press('Update');
    await vi.waitFor(() => expect(dismiss.mock.calls).toEqual([[{ usr: typed || 'AMIT', sno: task.SNO }]]));
    expect(task.ALLOCATE_TO).toBe(typed || 'AMIT');
    const sent = sms.mock.calls.map(([text]) => JSON.parse(new URLSearchParams(text).get('data') ?? '') as object);
    expect(sent).toEqual(messages);
  });

  it.each([
    ['0457', '0457', true],
    [457, '457', true],
    ['0457', '457', false],
    ['', '', false],
    [undefined, 'undefined', false],
  ])('compares the code %j with the entry "%s" as text', async (OTPTOMATCH, entry, right) => {
    await open('ASK OTP', { OTPTOMATCH });
    await fill('Enter OTP', entry);
    await press('Submit');
    expect(dismiss.mock.calls).toEqual(right ? [['DONE']] : []);
    expect(texts('[role=alert]')).toEqual(right ? [] : ['Invalid OTP.']);
  });

  it('returns the closing remark and product, even if they are empty', async () => {
    await open('ASK CLOSE REMARK');
    await press('Submit');
    expect(dismiss.mock.calls).toEqual([[{ CLOSE_REMARK: '', CLOSE_PRODUCT: '' }]]);
  });

  it.each([
    [
      { STATUS: 'success', MESSAGE: '' },
      { PARTY: 'Adel Traders', REMARKS: 'Gate & yard' },
    ],
    [{ STATUS: 'error', MESSAGE: 'This location is not yours.' }, undefined],
  ])('sets the party of a shared location unless the server refuses: %j', async (answer, change) => {
    const row = { SNO: '3', PARTY: 'UNKNOWN' };
    user.wa_social_data = row;
    const save = vi.spyOn(user, 'p_service').mockReturnValue(of(answer));
    modal.mockResolvedValue({ party: 'Adel Traders' });
    await open('WHATSAPP_INFO');
    await press('Save');
    expect(user.showtoast).toHaveBeenCalledWith('Party is missing.');
    page().querySelector('input')?.click();
    await settle();
    await press('Save');
    expect(user.showtoast).toHaveBeenCalledWith('Remark is missing.');
    await fill('Remarks', 'Gate & yard');
    await press('Save');
    expect(new URLSearchParams(save.mock.lastCall?.[1]).get('remarks')).toBe('Gate & yard');
    expect(dismiss.mock.calls).toEqual([[change && row]]);
    expect(row).toEqual({ SNO: '3', PARTY: 'UNKNOWN', ...change });
    if (answer.MESSAGE) expect(user.showtoast).toHaveBeenCalledWith(answer.MESSAGE);
  });
});
