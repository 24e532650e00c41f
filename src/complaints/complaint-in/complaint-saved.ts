import { ComplaintFieldRow } from '../../session/rows/complaints';
import { VisitSaveReply } from '../../session/user/party-calls';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../../shared/request/answer';
import { ComplaintVisit } from '../../shared/task/complaint-record';
import { storedTask } from '../../shared/task/stored-task';
import { CallType } from '../call-type';
import { detailPairs } from '../detail-fields/detail-fields';
import { codeSms, registrationSms, sendSms, tellOfAllotment, ToldComplaint } from '../notices';
import { ComplaintEntry } from './complaint-entry';
import { ComplaintLists } from './complaint-lists';

export interface SavedComplaint {
  entry: ComplaintEntry;
  type: CallType;
  visit: ComplaintVisit;
  /** The details that this save stores: none if the user may only read them, or if the call type has none. */
  fields: ComplaintFieldRow[];
  reply: VisitSaveReply;
  /** Whether an earlier attempt was sent, which the server may have stored. */
  isRepeated: boolean;
}

/** Saves the details. If this fails, the form stays and the whole save is repeated, which stores nothing twice. */
export async function save_detail(
  user: UserService,
  { fields, reply }: SavedComplaint,
  again: () => unknown,
): Promise<boolean> {
  const answer = await answerToSave(user, user.saveVisit_detail(detailPairs(fields, reply)), again);
  const taken = answer?.STATUS === 'SUCCESS';
  if (answer) user.showtoast(taken ? 'Saved Successfully.' : (answer.MESSAGE ?? ''));
  return taken;
}

/** The numbers under which the complaint is stored. An earlier attempt without a response may have used another one. */
export function numbersOf(proposed: string, cust_callno: string, { indbl }: VisitSaveReply) {
  if (!proposed || !indbl || indbl === proposed) return { complaint_no: proposed, cust_callno };
  const serial = indbl.slice(indbl.lastIndexOf('-') + 1);
  return { complaint_no: indbl, cust_callno: cust_callno && cust_callno.replace(/-.*$/, `-${serial}`) };
}

/** What the messages about a saved complaint need. */
export function toldOf(
  { entry, type, visit, reply }: SavedComplaint,
  com_detail: ComplaintFieldRow[] = [],
): ToldComplaint {
  const numbers = numbersOf(visit.complaint_no, type.cust_callno, reply);
  return { ...entry, ...numbers, allocate_to: visit.allocate_to, com_detail };
}

/** Loads the customer's number, which contains the date of the first attempt that the server stored. */
async function withStoredNumber(user: UserService, told: ToldComplaint): Promise<ToldComplaint> {
  const rows = await storedTask(user, { COMPLAINT_NO: told.complaint_no });
  return { ...told, cust_callno: rows?.[0]?.CUST_COMPLAINT_NO || told.cust_callno };
}

/** Sends the messages about a saved complaint. The user doesn't have to wait for this. */
export async function tellOfComplaint(
  user: UserService,
  { type, fields, reply, isRepeated }: SavedComplaint,
  proposed: ToldComplaint,
  { SMSOTP = 'N', WHATSAPPOTP = 'N', ...lists }: ComplaintLists,
): Promise<void> {
  const registers = user.complaint_allowed === 'Y';
  const asks = isRepeated && registers && !!proposed.cust_callno;
  const told = asks ? await withStoredNumber(user, proposed) : proposed;
  const byCode = [SMSOTP, WHATSAPPOTP].includes('Y');
  if (fields.length && registers && byCode) {
    void sendSms(user, codeSms(user, told, reply.sno ?? '', { SMSOTP, WHATSAPPOTP }));
  }
  if (user.app_type === 'COMPLAINT' && told.complaint_no && registers && type.smsAllowed !== 'NO SMS') {
    for (const request of registrationSms(user, told)) void sendSms(user, request);
  }
  tellOfAllotment(user, told, lists);
}
