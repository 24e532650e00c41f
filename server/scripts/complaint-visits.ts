import { getDtTmNew, getFormatDt, onlyTime, readDate, two } from '../../src/platform/dates';
import type { VisitRow } from '../../src/session/rows';
import type { ComplaintSubfieldValue } from '../../src/session/rows/complaints';
import { Call, changes, Scripts, words } from '../call';
import { findParty, ownParty, presentName } from '../party-table';
import {
  addEntry,
  barred,
  byNumber,
  complaintText,
  dealt,
  entryDay,
  isConcerned,
  lacksCode,
  lacksReceipt,
  markClosing,
  markDay,
  pictured,
  refused,
  remarked,
  reply,
} from './complaint-entries';
import { saveFollowup } from './followup-entry';
import { takeSerial } from './task-numbers';
import { isOfDay } from './visit-table';

const saved = ({ SNO: sno, COMPLAINT_NO: indbl }: VisitRow) => ({
  status: 'Success',
  message: 'Saved Successfully',
  sno,
  indbl: indbl ?? '',
});

/** The columns of a complaint that its form writes. */
function written(call: Call): VisitRow {
  const { text } = call;
  const party = findParty(call, text('PARTY'));
  return {
    PARTY: party?.PARTY,
    PHONE: party?.PHONE ?? '',
    FOLLOWDT: text('FOLLOWDT') || entryDay(call),
    FOLLOWACTION: text('FOLLOWACTION') || 'TASK',
    CURRENTCALL_TYPE: text('currentcalltype'),
    ALLOCATE_TO: text('ALLOCATE_TO'),
    LATITUDE: text('LATI'),
    LONGITUDE: text('LNG'),
    ...dealt(call),
    ...pictured(call),
  };
}

/** Makes the row of a new entry. It gets a serial number only if the form sends a complaint number. */
function newEntry(call: Call): VisitRow {
  const { user, text } = call;
  const [SNO, now] = [call.next('SNO'), Date.now()];
  const COMPLAINT_NO = text('COMPLAINT_NO');
  const COMPLAINT_BLNO = COMPLAINT_NO ? takeSerial(call) : '';
  const today = new Date(now);
  return {
    SNO,
    MIN_SNO: SNO,
    USR: user.USR,
    DT: getFormatDt(now),
    DTTM: getDtTmNew(now),
    FOLLOW_TM: onlyTime(today),
    COMPLAINT_NO,
    COMPLAINT_BLNO,
    CUST_COMPLAINT_NO:
      COMPLAINT_NO &&
      `${two(today.getFullYear() % 100)}${two(today.getMonth() + 1)}${two(today.getDate())}-${COMPLAINT_BLNO}`,
    FOLLOWUP_USER: '',
    OTP: '',
    FEEDBACK: '0',
  };
}

/** Returns the number of a new complaint if another one has it already, otherwise undefined. */
function takenNumber({ company, text }: Call, known?: VisitRow): string | null | undefined {
  if (known) return known.COMPLAINT_NO;
  // Some companies tell their customers only the date and the serial number. Another user may have taken that serial
  // number in the meantime.
  const tellsSerial = company.login['cust_complaint_show'] === 'Y' && text('COMPLAINT_NO');
  const serial = text('COMPLAINT_BLNO');
  return tellsSerial && company.visits.some(({ COMPLAINT_BLNO }) => COMPLAINT_BLNO === serial) ? serial : undefined;
}

function register(call: Call): object {
  const { company, user, text } = call;
  if (!call.earlier(company.visits, 'SNO')) {
    const known = byNumber(call, text('COMPLAINT_NO'));
    const isSame =
      known?.USR === user.USR &&
      known.PARTY === presentName(call, text('PARTY')) &&
      complaintText(call, known) === text('REMARKS');
    // Older apps send no save key. Their repeated save is recognised by its user, party and text.
    if (isSame && !text('SAVE_KEY')) return saved(known);
    const taken = takenNumber(call, known);
    if (taken) return refused(`The number ${taken} is taken. Please save again with the new one.`);
  }
  if (!ownParty(call, text('PARTY'))) return refused(`There is no party ${text('PARTY')}.`);
  if (text('ALLOCATE_TO') && !call.findUser(text('ALLOCATE_TO'))) {
    return refused(`There is no user ${text('ALLOCATE_TO')}.`);
  }
  const refusal = lacksReceipt(call, call.earlier(company.visits, 'SNO'));
  if (refusal) return refusal;
  const entry = written(call);
  const row = call.once(company.visits, 'SNO', () => newEntry(call), entry);
  // When the save is repeated, there may already be replies below its remark, which must stay.
  row.REMARKS = remarked(call, row, text('REMARKS'));
  markClosing(call, row);
  const { ALLOCATE_TO, FOLLOWACTION } = words(entry);
  addEntry(call, row, { REMARKS: text('REMARKS'), ALLOCATE_TO, FOLLOWACTION, ...dealt(call) });
  return saved(row);
}

function replyTo(call: Call, complaint: VisitRow): object {
  const { text } = call;
  if (!isConcerned(call, complaint)) return refused('This complaint is not yours.');
  const action = text('FOLLOWACTION');
  // An added follow-up may reopen a closed complaint, a reply may not. Both need the customer's code to close one.
  const adds = !!text('CALLED_ADD');
  const closes = action === 'CLOSE' && complaint.FOLLOWACTION !== 'CLOSE';
  const locked = adds ? closes && lacksCode(call, complaint) : barred(call, complaint, action);
  const refusal = locked || lacksReceipt(call, complaint);
  if (refusal) return refusal;
  reply(call, complaint, {
    action,
    followdt: text('FOLLOWDT'),
    remark: text('REMARKS'),
    closeRemark: text('remark_new'),
    picture: text('IMG'),
  });
  return saved(complaint);
}

/** Saves what the complaint form sends: a complaint, a reply to one, a follow-up, a working day or a leave. */
function visit(call: Call): object {
  const { text } = call;
  if (!text('PARTY') || !text('REMARKS')) return refused('Please enter the party and a remark.');
  if (text('FOLLOWDT') && isNaN(readDate(text('FOLLOWDT')).getTime()))
    return refused('The follow-up date is not valid.');
  const action = text('FOLLOWACTION');
  const mark = { action, party: text('PARTY'), remark: text('REMARKS'), from: text('FOLLOWDT') };
  if (isOfDay(action)) return markDay(call, mark);
  // A repeated follow-up would otherwise be taken for a reply to the one that its first attempt saved.
  if (text('CALLED_ADD') && call.earlier(call.company.visits, 'SNO')) return saveFollowup(call);
  const registers = text('GEN_COMPNO') === 'Y' && !text('CALLED_ADD');
  const complaint = registers ? undefined : byNumber(call, text('COMPLAINT_NO'));
  if (complaint) return replyTo(call, complaint);
  if (text('CALLED_ADD')) return saveFollowup(call);
  if (!registers && text('COMPLAINT_NO')) return refused('This complaint does not exist.');
  return register(call);
}

/** The values in a list with single quotes, where a quote within a value is doubled. */
const quotedValues = (list: string): string[] =>
  [...list.matchAll(/'((?:[^']|'')*)'/g)].map(([, value]) => value.replaceAll("''", "'"));

/** Saves the answers to the company's own questions. They arrive as the column and value lists of an SQL statement. */
function saveDetails(call: Call): object {
  const row = call.company.visits.find(({ SNO }) => SNO === call.text('com_sno'));
  if (!row || !isConcerned(call, row)) return { STATUS: 'ERROR', MESSAGE: 'This complaint is not yours.' };
  const known = call.settings('COMPLAINREG').map(({ NAME }) => NAME);
  const names = call.list('fieldnm');
  const values = quotedValues(call.text('fieldvl'));
  if (names.length !== values.length || names.some(name => !known.includes(name))) {
    return { STATUS: 'ERROR', MESSAGE: 'The details could not be read.' };
  }
  const details = Object.fromEntries(names.map((name, i) => [name, values[i]]));
  row.COMP_DETAIL = [{ ...row.COMP_DETAIL?.[0], ...details, VISIT_SNO: row.SNO, VISIT_CALLNO: row.COMPLAINT_NO }];
  return { STATUS: 'SUCCESS', MESSAGE: 'Saved Successfully' };
}

/** Marks a working day or a leave at the party where the user's days begin, or else at the company's. */
function markAtBase(call: Call, action: string): object[] {
  const company = call.settings('FOLLOWUP ACTION').findLast(({ NAME }) => NAME === 'ATTENDANCE')?.PRODISC;
  const party = call.text('base_location') || company || ' Start of Day';
  const [from, to] = [call.text('leave_from'), call.text('leave_to')];
  return [markDay(call, { action, party, remark: `Marked by ${call.user.USR}`, from, to })];
}

export const complaintVisitScripts: Scripts = {
  'attend_party.php': changes(call => markAtBase(call, 'ATTENDANCE')),
  'markleaveauto.php': changes(call => markAtBase(call, 'ON LEAVE')),
  'visitat_complaint.php': changes(visit),
  'saveVisit_detail.php': changes(saveDetails),

  'comdetail_list.php': ({ company }) => company.choices,
  'single_gentbltype.php': call => call.settings(call.text('gen_type')),

  'producttype.php': call => ({ DATA: call.company.subfields[call.text('field')] ?? [] }),
  'save_complaint.php': changes(call => {
    const values = (call.json<ComplaintSubfieldValue[] | null>('data') ?? []).map(words);
    const row = byNumber(call, values[0]?.INTSNO ?? '');
    if (!row || !isConcerned(call, row)) return { STATUS: 'error', MESSAGE: 'This complaint is not yours.' };
    const { subfieldValues } = call.company;
    const number = row.COMPLAINT_NO ?? '';
    // Only answers that were sent are replaced, so that those for other main types and those by colleagues stay.
    const isSent = (held: ComplaintSubfieldValue): boolean =>
      values.some(({ field, subfieldname }) => field === held.field && subfieldname === held.subfieldname);
    const others = (subfieldValues[number] ?? []).filter(held => !isSent(held));
    subfieldValues[number] = [...others, ...values];
    return { STATUS: 'success', MESSAGE: 'Saved Successfully' };
  }),
};
