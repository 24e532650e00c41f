import { of } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { typeOf } from '../call-type';
import { emptyEntry, visitOf } from './complaint-entry';
import { ComplaintLists } from './complaint-lists';
import { tellOfComplaint, toldOf } from './complaint-saved';

it.each([
  ['the stored number of a complaint saved again after midnight', true, '260105-25'],
  ['the proposed number of a complaint saved at once', false, '260106-25'],
])('tells the customer %s', async (_, isRepeated, number) => {
  const send_sms_phno = vi.fn<(body: string) => unknown>(() => of({}));
  const user = {
    varUsr: 'MEENA',
    app_type: 'COMPLAINT',
    complaint_allowed: 'Y',
    cust_complaint_show: 'Y',
    p_getvisitbysno: () => of([{ CUST_COMPLAINT_NO: '260105-25' }]),
    send_sms_phno,
  } as unknown as UserService;
  const rows = [{ NAME: 'Repair', PRODISC: 'COM', BLNO: '25' }];
  const entry = { ...emptyEntry(), party: 'Lotus', party_phone: '98200' };
  const type = typeOf({ entry, fixed: '', rows }, user, new Date(2026, 0, 6));
  const reply = { status: 'Success', sno: '7', indbl: 'COM-MEENA-25' };
  const saved = { entry, type, visit: visitOf(entry, type), fields: [], reply, isRepeated };
  const lists = { telegram_task: [], telegram_usr: [] } as unknown as ComplaintLists;
  await tellOfComplaint(user, saved, toldOf(saved), lists);
  expect(new URLSearchParams(send_sms_phno.mock.lastCall?.[0]).get('data')).toContain(`"complaint_no":"${number}"`);
});
