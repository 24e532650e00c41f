import { randomBytes, randomInt } from 'node:crypto';
import type { VisitRow } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { findParty } from '../party-table';
import { byNumber, complaintText, customerPhone, isConcerned } from './complaint-entries';
import type { Company, Data } from '../tables';

interface SmsData {
  type?: string;
  party?: string;
  phone?: string;
  complaint_no?: string;
  company?: string;
  remark?: string;
  sno?: string;
  sendsms?: string;
  sendwhatsapp?: string;
}

const texts: Record<string, string> = {
  close: 'has been closed',
  'Allot complaint': 'has been allotted to you',
  'Your complaint': 'has been registered',
};

/** Sends the code that closes the complaint, to its customer alone. */
function sendCode(call: Call, { sno, sendsms, sendwhatsapp, complaint_no, company }: SmsData): object {
  const row = call.company.visits.find(({ SNO }) => sno && SNO === sno);
  const phone = row && isConcerned(call, row) ? customerPhone(call, row) : undefined;
  if (row && phone) row.OTP ||= String(randomInt(100_000, 1_000_000));
  const send = (channel: 'sms' | 'whatsapp'): string => {
    if (!phone) return 'ERROR';
    call.send(channel, phone, `${company}: ${row?.OTP} is the code that closes complaint ${complaint_no}.`);
    return 'SUCCESS';
  };
  return {
    ...(sendsms === 'Y' && { SMS: send('sms') }),
    ...(sendwhatsapp === 'Y' && { WHATSAPP: send('whatsapp') }),
  };
}

/**
 * The link by which the customer rates a closed complaint. Its secret can't be guessed, and opens this complaint alone.
 */
function feedbackLink({ company }: Call, { COMPLAINT_NO }: VisitRow): string {
  const number = COMPLAINT_NO ?? '';
  company.feedbackMarks[number] ??= randomBytes(12).toString('hex');
  const port = process.env['APP_PORT'] ?? process.env['PORT'] ?? 8080;
  const query = new URLSearchParams({ id: number, unm: company.feedbackMarks[number] });
  return `http://localhost:${port}/fdk?${query}`;
}

function sendSms(call: Call): object {
  const message = call.json<SmsData>('data');
  const { type = '', complaint_no = '', company = '', remark = '' } = message;
  if (type === 'OTP') return sendCode(call, message);
  const closed = type === 'close' ? byNumber(call, complaint_no) : undefined;
  if (type === 'close' && !(closed && isConcerned(call, closed))) {
    return { STATUS: 'error', MESSAGE: 'This complaint is not yours.' };
  }
  // The stored phone comes first: the form's may be outdated, and everybody who receives the link can rate.
  const customer = type === 'Your complaint' ? findParty(call, message.party)?.PHONE : undefined;
  const phone = closed ? customerPhone(call, closed) : customer || message.phone;
  if (!phone) return { STATUS: 'error', MESSAGE: 'The phone number is missing.' };
  const link = closed?.FOLLOWACTION === 'CLOSE' ? `\nPlease rate our service: ${feedbackLink(call, closed)}` : '';
  call.send('sms', phone, `${company}: complaint ${complaint_no} ${texts[type] ?? ''}. ${remark}`.trim() + link);
  return { STATUS: 'success', MESSAGE: 'Message sent successfully' };
}

export const complaintSmsScripts: Scripts = { 'dorvik_sms.php': changes(sendSms) };

// The customer's side: nobody is logged in there, so the secret in the link identifies the complaint.

function linked(data: Data, body: string) {
  const values = new URLSearchParams(body);
  const [number, mark] = [values.get('complaint_no') ?? '', values.get('unm') ?? ''];
  const isOf = ({ feedbackMarks }: Company): boolean =>
    mark !== '' && Object.hasOwn(feedbackMarks, number) && feedbackMarks[number] === mark;
  const company = data.companies.find(isOf);
  const complaint = company?.visits.find(
    ({ COMPLAINT_NO, FOLLOWACTION }) => COMPLAINT_NO === number && FOLLOWACTION === 'CLOSE',
  );
  return { values, company, complaint };
}

function shownComplaint(data: Data, body: string): object[] {
  const { company, complaint } = linked(data, body);
  if (!company || !complaint) return [];
  const { PARTY, COMPLAINT_NO, CUST_COMPLAINT_NO, DT, ALLOCATE_TO, CLOSE_DT, REMARK_NEW } = complaint;
  const REMARKS = complaintText({ company }, complaint);
  const FEEDBACK = Number(complaint.FEEDBACK ?? 0);
  return [{ PARTY, COMPLAINT_NO, CUST_COMPLAINT_NO, DT, ALLOCATE_TO, REMARKS, CLOSE_DT, REMARK_NEW, FEEDBACK }];
}

function rate(data: Data, body: string): object {
  const { values, complaint } = linked(data, body);
  if (!complaint) return { status: 'ERROR', message: 'This link belongs to no closed complaint.' };
  if (Number(complaint.FEEDBACK ?? 0)) return { status: 'NOTICE', message: 'You have rated this complaint already.' };
  const [stars, amount] = ['feedback', 'COLLECTED_AMOUNT'].map(key => Number(values.get(key) || NaN));
  if (!(Number.isInteger(stars) && stars >= 1 && stars <= 10 && amount >= 0 && Number.isFinite(amount))) {
    return { status: 'ERROR', message: 'The rating could not be read.' };
  }
  // Task lists show the rating to managers from the column RATING.
  complaint.FEEDBACK = complaint.RATING = String(stars);
  complaint.COMP_DETAIL = [{ ...complaint.COMP_DETAIL?.[0], DESCP7: String(amount) }];
  return { status: 'SUCCESS', message: 'Thank you for your feedback.' };
}

/** Scripts for the customer's feedback page. `changed` is the company to save. */
export const feedbackScripts: Record<string, (data: Data, body: string) => { answer: object; changed?: Company }> = {
  'get_complaint_no.php': (data, body) => ({ answer: shownComplaint(data, body) }),
  'update_feedback.php': (data, body) => ({ answer: rate(data, body), changed: linked(data, body).company }),
};
