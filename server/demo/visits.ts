import { getDtTmNew, getFormatDt } from '../../src/platform/dates';
import type { PartyRow, VisitRow } from '../../src/session/rows';
import type { User } from '../data';

const works = `Fix pump at west gate,Collect pending cheque,Send quotation for 40 pcs,Replace lobby lights,
Check fire extinguishers,Repair cold room door,Deliver filter set,Renew service contract,Visit new dealer,
Train the night shift,Clean water tank,Measure site for new racks`.split(/,\s*/);

const day = 86_400_000;

/** Tasks of the last weeks and the next days, some of them closed. Every date lies relative to today. */
export function demoVisits(edition: string, users: User[], parties: PartyRow[]): VisitRow[] {
  const team = users.filter(({ agent_dealer }) => agent_dealer !== 'DEALER');
  const noon = new Date().setHours(12, 0, 0, 0);
  return Array.from({ length: 120 }, (_, i) => {
    const by = team[i % team.length].USR;
    const to = team[(i * 3 + 1) % team.length].USR;
    const follow = new Date(noon + ((i % 30) - 20) * day).setHours(9 + ((i * 5) % 10));
    const made = follow - (1 + (i % 6)) * day;
    const closed = follow < noon - 3 * day && i % 3 > 0;
    const prefix = edition === 'TASK' ? 'TSK' : 'COM';
    return {
      SNO: String(i + 1),
      MIN_SNO: String(i + 1),
      DT: getFormatDt(made),
      DTTM: getDtTmNew(made),
      USR: by,
      PARTY: parties[(i * 7) % parties.length].PARTY,
      PHONE: parties[(i * 7) % parties.length].PHONE,
      STATION: parties[(i * 7) % parties.length].STATION,
      REMARKS: works[i % works.length],
      FOLLOWACTION: closed ? 'CLOSE' : 'TASK',
      FOLLOWDT: getFormatDt(follow),
      FOLLOW_TM: getDtTmNew(follow).split(' ')[1],
      TARGET_DT: getFormatDt(follow + 2 * day),
      CURRENTCALL_TYPE: 'Service',
      COMPLAINT_NO: `${prefix}-${by}-${i + 1}`,
      COMPLAINT_BLNO: String(i + 1),
      ALLOCATE_TO: to,
      FOLLOWUP_USER: i % 4 ? '' : team[(i + 2) % team.length].USR,
      CLOSE_USR: closed ? to : '',
      CLOSE_DT: closed ? getFormatDt(follow) : '',
      OTP: '',
    };
  });
}
