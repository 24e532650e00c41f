import { UserService } from '../session/user/user.service';
import { allotmentText, registrationSms, shownNumber, smsResult, ToldComplaint } from './notices';

const now = new Date(2026, 0, 5, 9, 7, 3);
const user = { varUsr: 'MEENA', varCompany: 'BRIGHT', shortcompnm: '', complaint_hide: 'N' } as UserService;
const told: ToldComplaint = {
  party: 'Lotus',
  party_phone: '98200',
  party_address: 'Lane 1',
  party_station: 'Pune',
  party_pincode: '411',
  complaint_no: 'COM-1',
  cust_callno: '260105-1',
  remark: 'Drips',
  allocate_to: 'AMIT',
  allocate_phone: '',
  com_detail: [],
};

it('shows the complaint number chosen by the company', () => {
  const numbers = (fields: Partial<UserService>) => shownNumber({ ...user, ...fields } as UserService, told);
  expect([numbers({}), numbers({ complaint_hide: 'Y' }), numbers({ cust_complaint_show: 'Y' })]).toEqual([
    'COM-1',
    '',
    '260105-1',
  ]);
});

it('sends messages about a new complaint only to known phones', () => {
  expect(registrationSms(user, told, now).map(({ type }) => type)).toEqual(['Your complaint']);
  const [allotted] = registrationSms(user, { ...told, allocate_phone: '98' }, now);
  expect(allotted).toMatchObject({ type: 'Allot complaint', phone: '98', party_phone: '98200', dt: '05-JAN-2026' });
});

it('names the assignee in the text, if there is one', () => {
  expect(allotmentText(user, told, now)).toBe(
    '[BRIGHT] \nAlloted COM-1 to AMIT Dated 05-JAN-2026 9:07:03 Drips from Lotus',
  );
  expect(allotmentText(user, { ...told, allocate_to: '' }, now)).toContain('COM-1 Dated');
});

it.each([
  [{ SMS: 'SUCCESS', WHATSAPP: 'ERROR' }, 'SMS send successfully. and Unable to send Whatsapp message'],
  [{ STATUS: 'error', MESSAGE: 'No phone' }, 'No phone'],
  [{}, ''],
])('reports the response %j as "%s"', (answer, text) => {
  expect(smsResult(answer)).toBe(text);
});
