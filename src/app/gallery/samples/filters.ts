import { getFormatDt } from '../../../platform/dates';
import { Sample } from '../sample';

const days = (from: number): string => getFormatDt(Date.now() + from * 86_400_000);
const bill = { BILL_TYPE: 'BILL RAISED', PARTS_USED: 'Seal kit, 2 bolts', AMT_PROPOSED: '1450', PROPOSED_REM: 'Worn' };
const complaint = { SNO: '1', FOLLOWUPDT: days(0), COMPLAINT_NO: 'COM-RAVI-1', COMPLAINT_BLNO: '1' };
const analysis = { TASK_MODE: 'CLOSED', TASK_INSTANCE: 'SINGLE' };

/** The panels to filter, to change dates, to close and to download. */
export const filterSamples: Sample[] = [
  {
    name: 'Filter Followup',
    panel: 'Filter Followup',
    set: user => (user.followlistfilter = [{ CDAYS: '12' }, { CDAYS: null }, { CDAYS: '3' }]),
  },
  {
    name: 'PROJECT DATA FILTER',
    panel: 'PROJECT DATA FILTER',
    set: user =>
      (user.project_status = [{ SPROTYPE: 'Fitting', CREATION_DATE: days(-20), DATA: [{ DAYS: -14 }, { DAYS: 6 }] }]),
  },
  { name: 'TASK STATUS DATA FILTER', panel: 'TASK STATUS DATA FILTER' },
  { name: 'EXPCONSOLE DATA FILTER', panel: 'EXPCONSOLE DATA FILTER', set: user => (user.agent_dealer = 'ADMIN') },
  {
    name: 'Change Target date',
    panel: 'Change Target date',
    set: user => (user.dx_list = { SNO: '1', TARGET_DATE: days(-2) }),
  },
  { name: 'LEAVE_DATE', panel: 'LEAVE_DATE' },
  {
    name: 'TASK DETAILS',
    panel: 'TASK DETAILS',
    set: user =>
      user.urlData.push({
        ALLOCATE_BY: 'RAVI',
        ALLOCATE_TO: 'AMIT',
        FOLLOW_USER: ['MEENA', 'SUNIL', 'AMIT', 'RAVI'],
        TARGET_DT: days(3),
        FOLLOW_DT: days(1),
        CLOSE_DT: days(0),
      }),
  },
  {
    name: 'Verify & Close',
    panel: 'Verify & Close',
    set: user => Object.assign(user, { verify_list: complaint, verify_close_list: [] }),
  },
  {
    name: 'Verify & Close, bill raised',
    panel: 'Verify & Close',
    set: user => Object.assign(user, { verify_list: complaint, verify_close_list: [bill] }),
  },
  {
    name: 'PARTYEXCEL',
    panel: 'PARTYEXCEL',
    props: { user_list: [{ ENTUSR: 'RAVI' }, { ENTUSR: 'AMIT' }] },
    set: user =>
      (user.stationlist = [
        { STATION: 'Mumbai', STATE: 'Maharashtra' },
        { STATION: 'Pune', STATE: 'Maharashtra' },
        { STATION: 'Surat', STATE: 'Gujarat' },
      ]),
  },
  { name: 'VODASH_MORE', panel: 'VODASH_MORE', props: analysis },
  { name: 'VODASH_DAYOPT', panel: 'VODASH_DAYOPT' },
  { name: 'VODASH_FLTOPT', panel: 'VODASH_FLTOPT' },
];
