import { getDtTmNew, getFormatDt } from '../../src/platform/dates';
import type { SaveReply, VisitRow } from '../../src/session/rows';
import { Call } from '../call';
import { findParty } from '../party-row';

const refused = (message: string): SaveReply => ({ status: 'Error', message });

/** A follow-up against a party. One that goes on with a complaint keeps its number. */
export function saveFollowup(call: Call): SaveReply & { sno?: string | null; indbl?: string | null } {
  const { company, user, text } = call;
  const party = findParty(call, text('PARTY'));
  if (!party) return refused(`There is no party ${text('PARTY')}.`);
  if (!text('REMARKS')) return refused('Please enter Remark.');
  const to = text('ALLOCATE_TO') || user.USR;
  if (!call.findUser(to)) return refused(`There is no user ${to}.`);
  const make = (): VisitRow => {
    const [SNO, COMPLAINT_BLNO, now] = [call.next('SNO'), call.next('COMPLAINT'), Date.now()];
    const type = call.settings('CURRENT CALL TYPE').find(({ NAME }) => NAME === text('currentcalltype'));
    const prefix = company.edition === 'PROJECT' ? '' : type?.PRODISC;
    const COMPLAINT_NO = `${prefix || 'TSK'}-${user.USR}-${COMPLAINT_BLNO}`;
    return {
      SNO,
      MIN_SNO: SNO,
      USR: user.USR,
      DT: getFormatDt(now),
      DTTM: getDtTmNew(now),
      COMPLAINT_BLNO,
      COMPLAINT_NO,
    };
  };
  const row = call.once(company.visits, 'SNO', make, {
    PARTY: party.PARTY,
    PHONE: party.PHONE,
    STATION: party.STATION,
    REMARKS: text('REMARKS'),
    ALLOCATE_TO: to,
    FOLLOWDT: text('FOLLOWDT') && getFormatDt(text('FOLLOWDT')),
    FOLLOWACTION: text('FOLLOWACTION'),
    CURRENTCALL_TYPE: text('currentcalltype'),
    ...(text('COMPLAINT_NO') && { COMPLAINT_NO: text('COMPLAINT_NO'), COMPLAINT_BLNO: text('COMPLAINT_BLNO') }),
  });
  return { status: 'Success', message: 'Saved Successfully', sno: row.SNO, indbl: row.COMPLAINT_NO };
}
