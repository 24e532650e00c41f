import type {
  ComplaintChoiceList,
  ComplaintFieldRow,
  ComplaintSubfieldRow,
} from '../../../src/session/rows/complaints';
import type { GentblRow } from '../../../src/session/rows';
import { addChecklists } from './complaint-checklists';
import { addProjects } from './complaint-projects';
import type { Company, ComplaintTables } from '../../tables';

const both = { TYPE: 'COMPLAINREG', SHOW_FOR_BOTH: 'BOTH', HIDEME: 'N', OU_DISABLE: 'N' };
const hidden = { SHOW_FOR_BOTH: 'BOTH', HIDEME: 'Y', INPUTTYPE: 'NUMBER', CHECKONFIELD: 'INVOICE_AVAIL', CCHECK: 'NO' };

/** The company's own questions about complaints, with one of each kind. */
const questions: ComplaintFieldRow[] = [
  { ...both, NAME: 'PROD_SNO', LABEL: 'Serial number', INPUTTYPE: 'LIST', LISTTYPE: 'CONTACTLIST' },
  {
    ...both,
    NAME: 'TYPE',
    LABEL: 'Product',
    INPUTTYPE: 'LIST',
    LISTTYPE: 'PRODUCTS',
    POPTYPE: 'MODAL',
    REQUIRED_FIELD: 'Y',
  },
  { ...both, NAME: 'PROBLEM', LABEL: 'Problem', INPUTTYPE: 'TEXT' },
  { ...both, NAME: 'SERVICE_DATE', LABEL: 'Visit wanted on', INPUTTYPE: 'DATE' },
  {
    ...both,
    NAME: 'INVOICE_AVAIL',
    LABEL: 'Under warranty',
    INPUTTYPE: 'LIST',
    LISTTYPE: 'YES NO',
    POPTYPE: 'SELPOP',
    CHECKONFIELD: 'HIDESHOW',
    OU_DISABLE: 'EDIT',
  },
  { ...hidden, TYPE: 'COMPLAINREG', NAME: 'DESCP5', LABEL: 'Visit charge' },
  { ...hidden, TYPE: 'COMPLAINREG', NAME: 'DESCP6', LABEL: 'Advance for parts' },
  { ...both, NAME: 'PURCHASE_FROM', LABEL: 'Bought from', INPUTTYPE: 'TEXT' },
  {
    TYPE: 'COMPLAINREG',
    NAME: 'STATUS',
    LABEL: 'Work done',
    INPUTTYPE: 'LIST',
    LISTTYPE: 'WORK',
    POPTYPE: 'MODAL',
    SHOW_FOR_BOTH: 'OTHER',
    OU_REQUIRED: 'Y',
    OU_DISABLE: 'EDIT',
  },
  { TYPE: 'COMPLAINREG', NAME: 'DESCP7', LABEL: 'Amount collected', INPUTTYPE: 'NUMBER' },
];

const choice = (NAME: string, PRODCONS: string, ...values: string[]): ComplaintChoiceList => ({
  NAME,
  PRODCONS,
  DETAIL_LIST: values.map(PRODISC => ({ PRODISC })),
});

const choices = (): ComplaintChoiceList[] => [
  choice('PRODUCTS', 'Select Product', 'Water purifier', 'Refrigerator', 'Washing machine', 'Air cooler'),
  choice('YES NO', 'Under warranty', 'YES', 'NO'),
  choice('WORK', 'Select Work done', 'Repaired', 'Part replaced', 'Cleaned', 'Visit again'),
];

const subfields = (): Record<string, ComplaintSubfieldRow[]> => ({
  Installation: [
    { SUBFLDNM: 'Installed by', DATA1: 'C', CHK: 'Y' },
    { SUBFLDNM: 'Installed on', DATA1: 'D', CHK: 'Y' },
    { SUBFLDNM: 'Pipe length', DATA1: 'N', CHK: 'N' },
  ],
  Repair: [
    { SUBFLDNM: 'Fault found', DATA1: 'C', CHK: 'Y' },
    { SUBFLDNM: 'Next service', DATA1: 'D', CHK: 'N' },
  ],
  'Spare part': [
    { SUBFLDNM: 'Part number', DATA1: 'C', CHK: 'Y' },
    { SUBFLDNM: 'Pieces', DATA1: 'N', CHK: 'Y' },
  ],
});

const machines = ['AquaPure 7', 'FrostLine 340', 'SpinCare 8', 'BreezeAir 55'];

/** Sets which users register complaints, and which ones only work on those that they are given. */
function addRoles({ users }: Company, registrars: string[], workers: string[]): void {
  for (const user of users) {
    if (registrars.includes(user.USR)) user.login = { ...user.login, complaint_allowed: 'Y' };
    if (workers.includes(user.USR)) user.login = { ...user.login, complaint_allowed: 'N' };
  }
}

/** Brings the complaints into different states: some have a closing code, some details, some a rating. */
function addComplaintStates({ visits, parties }: Company): void {
  parties.forEach((party, i) => {
    const MODELNO = machines[i % machines.length];
    party.CONTACT = JSON.stringify([{ MODELNO, SERIALNO: `SN-${4100 + i}`, MREMARKS: '' }]);
  });
  visits.forEach((row, i) => {
    const isClosed = row.FOLLOWACTION === 'CLOSE';
    row.FEEDBACK = isClosed && i % 3 ? String(5 + (i % 6)) : '0';
    if (!isClosed && i % 4 === 1) row.OTP = String(104729 + i * 5113);
    if (i % 3) {
      const TYPE = choices()[0].DETAIL_LIST[i % 4].PRODISC;
      row.COMP_DETAIL = [
        {
          TYPE,
          PROD_SNO: machines[i % 4],
          PROBLEM: row.REMARKS,
          INVOICE_AVAIL: i % 2 ? 'YES' : 'NO',
          VISIT_SNO: row.SNO,
          VISIT_CALLNO: row.COMPLAINT_NO,
        },
      ];
    }
  });
}

function addComplaintCompany(company: Company): void {
  const marks: Record<string, GentblRow> = { 'R&D': { OTHREG: 'NO DETAIL', PREREG: 'NO SMS' } };
  company.settings = company.settings
    .filter(({ TYPE }) => TYPE !== 'COMPLAINREG')
    .map(row => (row.TYPE === 'CURRENT CALL TYPE' ? { ...row, ...marks[row.NAME ?? ''] } : row))
    .concat(questions, [
      { TYPE: 'SMS TYPE', NAME: 'SMS', PRODISC: 'Y' },
      { TYPE: 'SMS TYPE', NAME: 'WHATSAPP', PRODISC: 'Y' },
      { TYPE: 'COMPLAINT REQUIRED', NAME: 'ALLOCATE_TO', PRODISC: 'Y' },
      { TYPE: 'ALLOW CLOSE REMARK', NAME: 'What was done', PRODISC: 'Y' },
      { TYPE: 'CHECKIN REMARKS DROPDOWN', NAME: 'Not cooling', PRODISC: 'Y' },
      { TYPE: 'CHECKIN REMARKS DROPDOWN', NAME: 'Leaking', PRODISC: 'Y' },
      { TYPE: 'CHECKIN REMARKS DROPDOWN', NAME: 'Strange noise', PRODISC: 'Y' },
    ]);
  Object.assign(company.login, { complaint_hide: 'N', cust_complaint_show: 'N', complaint_det_other: 'N' });
  addRoles(company, ['MEENA', 'ADMIN'], []);
  const amit = company.users.find(({ USR }) => USR === 'AMIT');
  if (amit) amit.login = { ...amit.login, complaint_det_other: 'Y' };
  addComplaintStates(company);
}

/** Adds the data of complaints, projects and checklists to a demo company. */
export function addComplaints(company: Company): void {
  const tables: ComplaintTables = {
    entries: [],
    correctedTexts: {},
    milestones: [],
    checklists: [],
    subfieldValues: {},
    feedbackMarks: {},
    choices: choices(),
    subfields: subfields(),
  };
  Object.assign(company, tables);
  if (company.edition === 'COMPLAINT') addComplaintCompany(company);
  if (company.edition === 'PROJECT') {
    addRoles(company, [], ['AMIT', 'SUNIL']);
    addProjects(company);
  }
  if (company.edition === 'MARKETING') addChecklists(company);
}
