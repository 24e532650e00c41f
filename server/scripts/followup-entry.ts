import { getDtTmNew, getFormatDt } from '../../src/platform/dates';
import type { SaveReply, VisitRow } from '../../src/session/rows';
import { Call } from '../call';
import { findParty } from '../party-table';
import { actingOn, findTask } from './chat';
import { entryDay, markClosing } from './complaint-entries';
import { taskNumbers } from './task-numbers';

const refused = (message: string): SaveReply => ({ status: 'Error', message });

/** Saves a follow-up for a party. If it continues a complaint that the user may access, it gets the same number. */
export function saveFollowup(call: Call): SaveReply & { sno?: string | null; indbl?: string | null } {
  const { company, user, text } = call;
  const party = findParty(call, text('PARTY'));
  if (!party) return refused(`There is no party ${text('PARTY')}.`);
  if (!text('REMARKS')) return refused('Please enter Remark.');
  const to = text('ALLOCATE_TO') || user.USR;
  if (!call.findUser(to)) return refused(`There is no user ${to}.`);
  const sent = findTask(call, text('COMPLAINT_NO'));
  const complaint = actingOn(call, sent) ? sent : undefined;
  const make = (): VisitRow => {
    const [SNO, now] = [call.next('SNO'), Date.now()];
    return {
      SNO,
      MIN_SNO: SNO,
      USR: user.USR,
      DT: getFormatDt(now),
      DTTM: getDtTmNew(now),
      ...(!complaint && taskNumbers(call)),
    };
  };
  const row = call.once(company.visits, 'SNO', make, {
    PARTY: party.PARTY,
    PHONE: party.PHONE,
    STATION: party.STATION,
    REMARKS: text('REMARKS'),
    ALLOCATE_TO: to,
    // The company's form may have no date field: then the follow-up is due today, like a new complaint.
    FOLLOWDT: text('FOLLOWDT') ? getFormatDt(text('FOLLOWDT')) : entryDay(call),
    FOLLOWACTION: text('FOLLOWACTION'),
    CURRENTCALL_TYPE: text('currentcalltype'),
    ...(complaint && { COMPLAINT_NO: complaint.COMPLAINT_NO, COMPLAINT_BLNO: complaint.COMPLAINT_BLNO }),
  });
  markClosing(call, row);
  return { status: 'Success', message: 'Saved Successfully', sno: row.SNO, indbl: row.COMPLAINT_NO };
}
