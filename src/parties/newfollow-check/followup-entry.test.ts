import { UserService } from '../../session/user/user.service';
import { bodyOf, callTypeOf, entryOf, refusalOf } from './followup-entry';

const user = (app_type: string, own: object = {}) =>
  ({ app_type, varUsr: 'RAVI', varParam: '&CNSTR=x', complaint_allowed: 'Y', ...own }) as UserService;
const row = { PARTY: 'Rose & Sons', CURRENTCALL_TYPE: 'Service', COMPLAINT_NO: 'COM-AMIT-7', COMPLAINT_BLNO: '7' };
const keys = (body: string): string[] => [...new URLSearchParams(body).keys()];

describe('an entry for a follow-up', () => {
  it('continues the complaint if the user may not number new ones', () => {
    const entry = entryOf({ ...row, ALLOCATE_TO: 'MEENA' }, user('COMPLAINT', { complaint_allowed: 'N' }));
    expect(entry).toMatchObject({ calltype: 'Service', complaint_no: 'COM-AMIT-7', allocate_to: 'MEENA' });
    const body = new URLSearchParams(bodyOf(user('COMPLAINT'), { ...entry, remark: 'a=b&c' }));
    expect([body.get('GEN_COMPLAINT'), body.get('COMPLAINT_BLNO'), body.get('REMARKS')]).toEqual(['Y', '7', 'a=b&c']);
    expect(entryOf(row, user('MARKETING', { complaint_allowed: 'N' }))).toMatchObject({
      calltype: 'Service',
      complaint_no: '',
    });
  });

  it('gets a number from its call type only if calls are numbered', () => {
    const type = { NAME: 'Service', PRODISC: 'COM', BLNO: '17' };
    expect(callTypeOf(type, user('COMPLAINT')).complaint_no).toBe('COM-RAVI-17');
    expect(callTypeOf({ ...type, PRODISC: '' }, user('COMPLAINT'))).toMatchObject({ complaint_no: '', comp_blno: 0 });
    expect(callTypeOf(type, user('TASK')).complaint_no).toBe('');
  });

  it('is saved as a visit or as a complaint entry, depending on the edition', () => {
    const entry = { ...entryOf(row, user('DORVIK')), remark: 'x' };
    const [visit, complaint] = [keys(bodyOf(user('DORVIK'), entry)), keys(bodyOf(user('TASK'), entry))];
    expect(visit.slice(-5)[0]).toBe('TRANSPORT_MODE');
    expect(complaint.at(-1)).toBe('CALLED_ADD');
    expect(visit.filter(key => complaint.includes(key))).toHaveLength(31);
  });

  it.each([
    ['Please enter Remark.', { remark: '' }, {}],
    ['Please enter Call Type.', { calltype: '' }, {}],
    ['no message', { calltype: '', action: 'ATTENDANCE' }, {}],
    ['no message', { calltype: '' }, { app_type: 'MARKETING', complaint_allowed: 'N' }],
    ['Please select Followup Date.', {}, { shwfollowdt: 'Y' }],
    ['Please Select Allocate to', {}, {}],
    ['no message', {}, { app_type: 'COMPLAINT', complaint_allowed: 'N' }],
  ])('gets %s', (reason, change, own) => {
    const entry = { ...entryOf(row, user('TASK')), remark: 'x', calltype: 'Service', ...change };
    const edition = reason.endsWith('to') ? 'COMPLAINT' : 'TASK';
    expect(refusalOf(entry, user(edition, own), true)?.[1] ?? 'no message').toBe(reason);
  });
});
