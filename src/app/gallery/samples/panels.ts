import { Sample } from '../sample';

const task = { SNO: '1', PARTY: 'Adel Traders', COMPLAINT_NO: 'TSK-RAVI-1', FOLLOWACTION: 'CLOSE', REMARKS: 'Pump' };
const users = ['RAVI', 'AMIT', 'MEENA'].map(USR => ({ USR, PHONE: '9811000000' }));
const states = ['Delhi', 'Maharashtra', 'Gujarat', 'Rajasthan', 'Kerala'].map(STATE => ({ STATE, STATION: '' }));

/** The main menu, and the panels that add, rename, reopen, allocate and ask. */
export const panelSamples: Sample[] = [
  { name: 'DASHMENU', panel: 'DASHMENU' },
  { name: 'UPDATE', panel: 'UPDATE', set: user => (user.version = '14.2') },
  { name: 'INFO', panel: 'INFO' },
  { name: 'VISITCONSOLE', panel: 'VISITCONSOLE' },
  { name: 'ADD_GENTBL', panel: 'ADD_GENTBL', set: user => (user.gentbl_type = 'CURRENT CALL TYPE') },
  { name: 'Add Station', panel: 'Add Station', set: user => (user.pop_state = states) },
  { name: 'Add State', panel: 'Add State' },
  { name: 'Add CTG TYPE', panel: 'Add CTG TYPE' },
  {
    name: 'Change Party Name',
    panel: 'Change Party Name',
    set: user => Object.assign(user, { old_party: 'Adel Traders', r_party_code: '16100000' }),
  },
  { name: 'OPEN CHECKIN', panel: 'OPEN CHECKIN', set: user => (user.dx_list = task) },
  { name: 'ALLOCATE_TO', panel: 'ALLOCATE_TO', set: user => Object.assign(user, { dx_list: task, userlist_m: users }) },
  { name: 'ASK OTP (0457)', panel: 'ASK OTP', props: { OTPTOMATCH: '0457' } },
  { name: 'ASK CLOSE REMARK', panel: 'ASK CLOSE REMARK', set: user => (user.close_remark_label = 'Remark') },
  { name: 'WHATSAPP_INFO', panel: 'WHATSAPP_INFO', set: user => (user.wa_social_data = { SNO: '1' }) },
];
