import { UserService } from '../../session/user/user.service';
import { emptyEntry, entryNews, refusal, TypeSources, typeOf } from './task-entry';

const rows = [
  { NAME: 'Service', PRODISC: 'TSK', BLNO: '12' },
  { NAME: 'Visit', PRODISC: '', BLNO: '3' },
  { NAME: 'Repair', PRODISC: 'REP' },
];
const open = { calltype: 'Complaint', comp_seq: 'COM', comp_blno: '7', complaint_no: 'COM-AMIT-7' };

describe('the type of an entry', () => {
  it.each<[string, Partial<TypeSources>, string, string]>([
    ['the first one of the list', {}, 'Service', 'TSK-RAVI-12'],
    ["the user's only type, if set", { fixed: 'Repair' }, 'Repair', 'REP-RAVI-1'],
    ["the user's only type, even if the list lacks it", { fixed: 'Survey' }, 'Survey', ''],
    ['that of the open task, if there is one', { open, fixed: 'Repair' }, 'Complaint', 'COM-AMIT-7'],
    ['the one that the user picks, above all others', { open, fixed: 'Repair', picked: rows[1] }, 'Visit', ''],
    ['empty until the list is loaded', { rows: [] }, '', ''],
  ])('is %s', (_, sources, calltype, complaint_no) => {
    const user = { app_type: 'TASK', varUsr: 'RAVI' } as UserService;
    expect(typeOf({ rows, ...sources }, user)).toMatchObject({ calltype, complaint_no });
  });

  it('has no number in editions without task numbers', () => {
    const user = { app_type: 'PROJECT', varUsr: 'RAVI' } as UserService;
    expect(typeOf({ rows }, user)).toMatchObject({ calltype: 'Service', comp_seq: '', complaint_no: '' });
  });
});

it('requires a call type, except for attendance', () => {
  const entry = { ...emptyEntry(), party: 'Lotus Traders', allocate_to: 'AMIT', remark: 'In time' };
  expect(refusal(entry, '', '')).toEqual(['calltype', 'Please enter Call Type.']);
  expect(refusal(entry, '', 'ATTENDANCE')).toBeUndefined();
});

it('names the open task and the new remark in its notice', () => {
  const task = { ...emptyEntry(), party: 'R&D', remark: 'Done by 5', allocate_to: 'AMIT', followup_usr: 'MEENA,' };
  Object.assign(task, { targetdt: '06-MAR-2026', complaint_no: 'TSK-RAVI-3' });
  const user = { tele_compname: 'Velmora', varUsr: 'RAVI' } as UserService;
  const who = ' Allocate to : AMIT\n CC : MEENA,\n Target Date : 06-MAR-2026';
  const told = (party_remark: string): string => entryNews({ ...task, party_remark, complaint_no: 'TSK-RAVI-3' }, user);
  expect(told('Fix pump')).toBe(
    `[Velmora] \nTask No : TSK-RAVI-3\n${who}\n Task : Fix pump\n Party : R&D\nRAVI : Done by 5`,
  );
  expect(told('')).toBe(`[Velmora] \nNew Task has been assigned by RAVI\n${who}\n Remark : Done by 5\n Party : R&D`);
});
