import type { GentblRow } from '../../src/session/rows';

const list = (TYPE: string, ...names: string[]): GentblRow[] => names.map(NAME => ({ TYPE, NAME }));

/** The company's settings table. */
export const demoSettings = (edition: string, tenant: string): GentblRow[] => [
  ...list('APP_TYPE', 'TASK', 'COMPLAINT', 'PROJECT', 'MARKETING', 'DORVIK', 'SUPERVISOR', 'PAYROLL'),
  ...list('FOLLOWUP ACTION', 'CALL BACK', 'VISIT AGAIN', 'SEND QUOTATION', 'CLOSE'),
  { TYPE: 'FOLLOWUP ACTION', NAME: 'ATTENDANCE', PRODISC: 'Head Office' },
  {
    TYPE: 'CURRENT CALL TYPE',
    NAME: 'Service',
    PRODISC: edition === 'COMPLAINT' ? 'COM' : 'TSK',
    COPYREG: 'Y',
    BLNO: '1',
  },
  { TYPE: 'CURRENT CALL TYPE', NAME: 'Complaint', PRODISC: 'COM', COPYREG: 'N', BLNO: '1' },
  { TYPE: 'CURRENT CALL TYPE', NAME: 'R&D', PRODISC: 'RND', COPYREG: 'N', BLNO: '1' },
  { TYPE: 'SHOW_COMPLAINT_CLOSE_OTP', NAME: edition === 'COMPLAINT' ? 'Y' : 'N' },
  { TYPE: 'COMPLAINT_CLOSE_OTP', NAME: 'YES' },
  { TYPE: 'COMMUNICATION_Y_N', NAME: 'YES' },
  { TYPE: 'COMPLAINREG', NAME: 'PROD_SNO', LABEL: 'Serial number' },
  { TYPE: 'COMPLAINREG', NAME: 'PURCHASE_FROM', LABEL: 'Bought from' },
  { TYPE: 'COMPLAINREG', NAME: 'DESCP7', LABEL: 'Amount collected' },
  // In the sales editions, users may also check in at parties without a position, since new ones have none yet.
  { TYPE: 'PARTIES WITH LOCATION', NAME: ['MARKETING', 'DORVIK'].includes(edition) ? 'N' : 'Y' },
  { TYPE: 'PRODUCT IMAGE PATH', NAME: '/tesmar/imgs/', PRODCONS: `items-${tenant}`, PERCENT: '20' },
  { TYPE: 'SMS GROUP', NAME: 'VIP', PRODISC: 'Key customers', PRODCONS: 'N' },
  { TYPE: 'SMS GROUP', NAME: 'DLR', PRODISC: 'Dealers', PRODCONS: 'Y' },
  ...list('PAYMENT', 'CASH', 'CHEQUE', 'UPI'),
  ...list('PRODUCT', 'Pump', 'Filter', 'Motor'),
  { TYPE: 'WHATSAPP NO', NAME: '9811000000' },
  { TYPE: 'TRAVEL RATE', NAME: 'BIKE', PRODISC: '4' },
  { TYPE: 'TRAVEL RATE', NAME: 'CAR', PRODISC: '9' },
  { TYPE: 'DEFAULT FOLLOWDT', NAME: 'Y' },
  { TYPE: 'SHOWALLPARTY', NAME: 'Y' },
  { TYPE: 'WEBDEALER CTG', NAME: 'CUSTOMER', PRODISC: '', PRODCONS: 'LIST', YREGISTER: 'Y' },
  { TYPE: 'WEBDEALER CTG', NAME: 'LEAD', PRODISC: '', PRODCONS: 'LIST', YREGISTER: 'Y' },
  { TYPE: 'CHECKIN VISIBLE ONOFF', NAME: 'FOLLOW DT', PRODISC: 'Y' },
  { TYPE: 'CHECKIN VISIBLE ONOFF', NAME: 'FOLLOW ACTION', PRODISC: 'Y' },
  ...list('COMMUNICATION_Y_N', 'YES'),
  ...list('COMPLAINT_CLOSE_OTP', 'YES'),
];
