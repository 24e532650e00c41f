import { firstValueFrom } from 'rxjs';
import { getDtTmNew } from '../platform/dates';
import { pairs } from '../platform/form';
import { GentblRow } from '../session/rows';
import { ComplaintFieldRow } from '../session/rows/complaints';
import { SmsRequest } from '../session/user/messaging';
import { UserService } from '../session/user/user.service';
import { answerToSave } from '../shared/request/answer';
import { tellChat } from '../shared/task/notices';

/** The data of a complaint that the messages about it need. */
export interface ToldComplaint {
  party: string;
  party_phone: string;
  party_address: string;
  party_station: string;
  party_pincode: string;
  complaint_no: string;
  cust_callno: string;
  remark: string;
  allocate_to: string;
  /** The assignee's phone number, which is only known if the user has just chosen the assignee. */
  allocate_phone: string;
  com_detail: ComplaintFieldRow[];
}

type Channels = Record<'SMSOTP' | 'WHATSAPPOTP', 'Y' | 'N'>;

/** The number that people see. The company may hide its own number, or show the customer's instead. */
export function shownNumber(
  { complaint_hide, cust_complaint_show }: UserService,
  { complaint_no, cust_callno }: Pick<ToldComplaint, 'complaint_no' | 'cust_callno'>,
): string {
  if (cust_complaint_show === 'Y') return cust_callno;
  return complaint_hide === 'N' ? complaint_no : '';
}

const shortName = ({ shortcompnm, varCompany }: UserService): string => shortcompnm || varCompany;
const dateAndTime = (now: Date): string[] => getDtTmNew(now).split(' ');

/** The request for the message with the code that closes the complaint. The server makes the code. */
export function codeSms(user: UserService, told: ToldComplaint, sno: string, ways: Channels, now = new Date()) {
  const [dt, tm] = dateAndTime(now);
  return {
    type: 'OTP',
    sendsms: ways.SMSOTP,
    sendwhatsapp: ways.WHATSAPPOTP,
    phone: told.party_phone,
    complaint_no: shownNumber(user, told),
    usr: user.varUsr,
    company: user.varCompany,
    party: told.party,
    dt,
    tm,
    sno,
    com_detail: told.com_detail,
  } satisfies SmsRequest;
}

/** The messages about a new complaint to its assignee and its customer. Without a known phone number there is none. */
export function registrationSms(user: UserService, told: ToldComplaint, now = new Date()): SmsRequest[] {
  const [dt, tm] = dateAndTime(now);
  const { party, party_phone, party_station: station, party_pincode: pincode, party_address: add, remark } = told;
  const common = { complaint_no: shownNumber(user, told), usr: user.varUsr, remark };
  const company = user.varCompany;
  const allotted = { type: 'Allot complaint', phone: told.allocate_phone, party_phone, ...common, company, party };
  const short = shortName(user);
  const own = { type: 'Your complaint', phone: party_phone, ...common, company: short, party, dt, tm, station };
  return [
    { ...allotted, station, pincode, add, dt, tm, com_detail: told.com_detail },
    { ...own, complaint_for: user.sms_value || '', comp_nm: short },
  ].filter(({ phone }) => phone);
}

function closingSms(user: UserService, told: ToldComplaint, now = new Date()): SmsRequest {
  const [dt, tmm] = dateAndTime(now);
  return {
    type: 'close',
    party: told.party,
    phone: told.party_phone,
    complaint_no: told.complaint_no,
    cust_complaint_no: told.cust_callno,
    usr: user.varUsr,
    remark: told.remark,
    company: user.varCompany,
    com_detail: told.com_detail,
    dt,
    tmm,
  };
}

type SmsAnswer = { STATUS?: string; MESSAGE?: string; SMS?: string; WHATSAPP?: string };

/** The text that tells the user whether the messages were sent. */
export function smsResult({ STATUS, MESSAGE, SMS, WHATSAPP }: SmsAnswer): string {
  const way = (answer: string | undefined, name: string): string | undefined =>
    answer && (answer === 'SUCCESS' ? `${name} send successfully.` : `Unable to send ${name}`);
  const ways = [way(SMS, 'SMS'), way(WHATSAPP, 'Whatsapp message')].filter(Boolean).join(' and ');
  return ways || (STATUS ? (MESSAGE ?? '') : '');
}

/** Sends a message. A failure doesn't stop anything, because the complaint is already saved. */
export async function sendSms(user: UserService, request: SmsRequest): Promise<void> {
  const answer = await firstValueFrom(user.send_sms_phno(pairs({ data: JSON.stringify(request) }))).catch(() => null);
  const result = answer && smsResult(answer);
  if (result) user.showtoast(result);
}

/**
 * Closes the complaint for good with the customer's code, and sends the customer a link to rate how it was handled. If
 * the response is lost, `again` repeats the whole save, which stores nothing twice: giving up would cost the customer
 * the link.
 */
export async function closeComplaint(
  user: UserService,
  told: ToldComplaint,
  { followdt, OTP }: { followdt: string; OTP: string },
  again: () => unknown,
): Promise<boolean> {
  const { complaint_no, party_phone } = told;
  const closed = { sno: '', followdt, action: 'CLOSE', type: user.app_type, complaint_no, ...(OTP && { OTP }) };
  const answer = await answerToSave(user, user.close_lead(pairs(closed)), again);
  if (!answer) return false;
  user.showtoast(answer.MESSAGE || 'Some error occurred in service');
  const isClosed = answer.STATUS === 'success';
  if (isClosed && party_phone) void sendSms(user, closingSms(user, told));
  return isClosed;
}

/** The plain text for the messenger. */
export function allotmentText(user: UserService, told: ToldComplaint, now = new Date()): string {
  const { complaint_no, allocate_to, remark, party } = told;
  const to = allocate_to ? ` to ${allocate_to} ` : ' ';
  return `[${shortName(user)}] \nAlloted ${complaint_no}${to}Dated ${getDtTmNew(now)} ${remark} from ${party}`;
}

/** Tells the assignee in the chat for tasks, and everybody else on the company's list in their own chats. */
export function tellOfAllotment(
  user: UserService,
  told: ToldComplaint,
  { telegram_task, telegram_usr }: Record<'telegram_task' | 'telegram_usr', GentblRow[]>,
): void {
  const text = allotmentText(user, told);
  const own = telegram_task.filter(({ NAME }) => NAME === told.allocate_to);
  const others = telegram_usr.filter(({ NAME }) => NAME !== told.allocate_to);
  for (const { PRODISC } of [...own, ...others]) tellChat(user, PRODISC, text);
}
