import type { VisitRow } from '../src/session/rows';
import { Call } from './call';
import { freshData } from './data';
import { requestBody } from './request-body';
import { scripts } from './scripts';
import type { Company } from './tables';

const data = freshData();
const company = data.companies.find(({ edition }) => edition === 'MARKETING') as Company;
const DT = '05-JAN-2030';
const PARTY = 'Corner Shop';
const complaint: VisitRow = { SNO: 'r1', COMPLAINT_NO: 'COM-SUNIL-820', PARTY, REMARKS: 'It leaks' };

function ask(name: string, script: string, fields: object): string {
  const user = company.users.find(({ USR }) => USR === name) ?? company.users[0];
  return JSON.stringify(scripts[script](new Call(data, company, user, requestBody(fields))));
}

// RAVI works on a complaint that SUNIL gave him. FARAH has nothing to do with their work.
beforeEach(() => {
  const { orders, requisitions, expenses } = company;
  const own = { SNO: 'own', USR: 'RAVI', PARTY, DT };
  const given = { USR: 'SUNIL', ALLOCATE_TO: 'RAVI', FOLLOWACTION: 'MEETING', OTP: '471100' };
  const day = { ...own, SNO: 'day', FOLLOWACTION: 'ATTENDANCE', CHECKINLAT: '28', IMG_PATH1: PARTY };
  Object.assign(company, {
    visits: [{ ...complaint, ...given }, { ...own, INTIME: '9:07' }, day],
    locations: [own],
    expenses: [{ ...expenses[0], ...own, COLLECTION_EXPENSE: 'COLLECTION' }],
    orders: [{ ...orders[0], ENTUSR: 'RAVI', PARTY, DT }],
    requisitions: [{ ...requisitions[0], REQBL: 'own', ENTUSER: 'RAVI', PARTY }],
    bills: [{ BLNO: 'own', USR: 'RAVI' }],
    reminders: [{ SNO: 'own', BYUSR: 'RAVI', TOUSR: 'FARAH' }],
    checklists: [{ SNO: 'own', USERNM: 'RAVI' }],
    areas: { FARAH: ['Delhi'] },
  } satisfies Partial<Company>);
});

it.each<[what: string, script: string, fields: object]>([
  ['where the day began', 'baseLatLong.php', { usr: 'RAVI' }],
  ["the meter's photos", 'vpfo_image.php', { sno: 'day' }],
  ['collections', 'collection.php', { visituser: "'RAVI'" }],
  ['performance', 'performance.php', { usr: 'RAVI', mode: 'PENDING' }],
  ['locations', 'view_social_locations.php', {}],
  ['visits to a party', 'cusHstRprt.php', { party: PARTY }],
  ['orders', 'vieworders.php', { mmyr: '012030' }],
  ['requisitions', 'P_viewreq.php', { type: 'DET', dxindbl: 'own' }],
])("users can't see a colleague's records: %s", (_, script, fields) => {
  const sees = (name: string) => ask(name, script, fields).includes(PARTY);
  expect(['FARAH', 'RAVI', 'ADMIN'].map(sees)).toEqual([false, true, true]);
});

const reminder = { SNO: 'own', TASKNO: complaint.COMPLAINT_NO, DT, TM: '9:00' };
const answer = { INTSNO: complaint.COMPLAINT_NO, field: 'Motor' };
const checkOut = { SNO: 'own', COUTDEVDT: `${DT} 10:07:00` };
const requisition = { billstatus: 'OLD', indbl: 'own', party: PARTY, i_data: [{ name: 'Rice', qnty: 2 }] };
const duty = { day: 'MON', lname: 'Shop', tname: 'Sweep', usr: 'RAVI' };
const notified = { SUB: 'MEENA', USER_S: [{ USR: 'RAVI', STATUSTF: true }] };

it.each<[what: string, script: string, fields: object, allowed?: string]>([
  ["change a colleague's task", 'visitat_task.php', { ...complaint, UPDATE_TASK: 'OLD', ALLOCATE_TO: 'AMIT' }, 'SUNIL'],
  ["allocate a colleague's task", 'upd_allocate.php', { sno: 'r1', allocate_to: 'AMIT' }],
  ["close a colleague's task", 'close_checkin.php', { sno: 'r1', OTP: '471100' }],
  ["reply to a colleague's complaint", 'visitat_complaint.php', complaint],
  ["answer the questions about a colleague's complaint", 'save_complaint.php', { data: [answer] }],
  ["enter details of a colleague's complaint", 'saveVisit_detail.php', { com_sno: 'r1', fieldnm: '', fieldvl: '' }],
  ["bill a colleague's complaint", 'savecomplaintbills.php', { sno: 'r1', OTP: '471100' }],
  ["set a reminder for a colleague's task", 'save_reminder.php', { type: 'INSERT', data: reminder }],
  ['change a reminder from a colleague', 'save_reminder.php', { type: 'EDIT', data: reminder }],
  ["end a colleague's visit", 'checkout.php', checkOut],
  ["end a colleague's visit by an upload", 'checkout_offline.php', { data: [checkOut] }],
  ["change a colleague's requisition", 'P_reqsave.php', { data: [requisition] }],
  ["print a colleague's bill", 'pos/print.php', { dxindbl: [{ INDBL: 'own' }] }],
  ["tick a colleague's checklist", 'compliance_done.php', { type: 'UPDATE', sno: 'own', val: 'Y' }],
  ["change a colleague's profile", 'resetpassword.php', { type: 'info', usernm: 'RAVI', phone: '9811077001' }],
  ['add to the checklists', 'compliance_save.php', { mode: 'SAVE', data: [duty] }, 'ADMIN'],
  ['move a target date', 'savetargetdate.php', { project_record: complaint, targetdt: DT }, 'ADMIN'],
  ['allocate a station', 'usermarking.php', { agent: 'FARAH', type: 'station', state: 'Jaipur' }, 'ADMIN'],
  ['withdraw a state', 'removestate.php', { agent: 'FARAH', states: [{ STATE: 'Delhi', MARKSTATEYN: 'N' }] }, 'ADMIN'],
  ['mark sub-admins', 'subadmin.php', { type: 'SAVE_SUBADMIN', data: [{ USR: 'RAVI', MARKSUBADMIN: 'Y' }] }, 'ADMIN'],
  ['choose who is notified of visits', 'telegram_adminsave.php', { DATA: [notified] }, 'ADMIN'],
])("users can't %s", (_, script, fields, allowed = 'RAVI') => {
  const does = (name: string): boolean => {
    const before = JSON.stringify([company, data.outbox]);
    ask(name, script, fields);
    return JSON.stringify([company, data.outbox]) !== before;
  };
  expect(['FARAH', allowed].map(does)).toEqual([false, true]);
});

it('shows a reminder without a recipient to its author alone', () => {
  ask('ADMIN', 'save_reminder.php', { type: 'INSERT', data: { ...reminder, REMARKS: 'Call the bank' } });
  const sees = (name: string) => ask(name, 'save_reminder.php', { type: 'SELECT', data: {} }).includes('Call the bank');
  expect(['FARAH', 'ADMIN'].map(sees)).toEqual([false, true]);
});
