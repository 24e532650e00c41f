import { UserService } from '../../session/user/user.service';
import { ComplaintVisit, complaintVisit } from './complaint-record';

const user = { varParam: '&CNSTR=x', varUsr: 'RAVI', app_type: 'COMPLAINT', complaint_allowed: 'Y' } as UserService;
const visit: ComplaintVisit = {
  party: 'R&D',
  remark: '5=5 +1',
  followdt: '',
  action: 'CALL BACK',
  calltype: 'Complaint',
  complaint_no: '',
  comp_blno: '',
  allocate_to: '',
};

it.each([
  ['FOLLOWUP', 36, ['CALLED_ADD']],
  ['COMPLAINT', 39, ['diffmtr', 'OTP', 'remark_new', 'close_remark_allowed']],
] as const)('the request body of a %s entry has all %i keys', (writer, count, own) => {
  const body = new URLSearchParams(complaintVisit(user, visit, writer));
  expect([...body.keys()].length - 1).toBe(count);
  expect(own.every(key => body.has(key))).toBe(true);
  const sent = ['PARTY', 'REMARKS', 'COMPLAINT_BLNO', 'GEN_COMPLAINT'].map(key => body.get(key));
  expect(sent).toEqual(['R&D', '5=5 +1', '0', 'N']);
});
