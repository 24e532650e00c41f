import { getDtTmNew, getFormatDt, onlyTime } from '../../src/platform/dates';
import type { PartyRow, VisitRow } from '../../src/session/rows';
import type { User } from '../tables';

const works =
  `Fix pump at west gate,Collect pending cheque,Send quotation for 40 pcs,Visit new dealer,Replace lobby lights,
Check fire extinguishers,Repair cold room door,Deliver filter set,Renew service contract,Train the night shift,
Clean water tank,Measure site for new racks`.split(/,\s*/);

/**
 * The tasks that each user has today: the hour, and who gave them, as a distance in the list of users (0 is the user
 * themselves). The last one is closed.
 */
const todays: [hour: number, giver: number][] = [
  [14, 1],
  [10, 0],
  [14, 2],
  [17, 1],
];

const day = 86_400_000;

/** Tasks of today, the last weeks and the next days. All dates are relative to today. */
export function demoVisits(edition: string, users: User[], parties: PartyRow[]): VisitRow[] {
  const team = users.filter(({ agent_dealer }) => agent_dealer !== 'DEALER');
  const noon = new Date().setHours(12, 0, 0, 0);
  return Array.from({ length: team.length * todays.length + 120 }, (_, i) => {
    const person = Math.floor(i / todays.length);
    const isToday = person < team.length;
    const [hour, giver] = isToday ? todays[i % todays.length] : [9 + ((i * 5) % 10), i % 3];
    const to = team[person % team.length].USR;
    const by = team[(person + giver) % team.length].USR;
    const follow = new Date(noon + (isToday ? 0 : ((i * 7) % 30) - 20) * day).setHours(hour, 0, 0, 0);
    // No task can have been given in the future.
    const made = Math.min(follow - (2 + (i % 5)) * day, Date.now());
    const closed = isToday ? hour === 17 : follow < noon - 3 * day && i % 3 > 0;
    // Other editions have no complaints, since chat messages about a complaint are sent to its customer.
    const complaint = edition === 'COMPLAINT' || (edition === 'TASK' && i % 9 === 5);
    const { PARTY, PHONE, STATION } = parties[(i * 7) % parties.length];
    return {
      SNO: String(i + 1),
      MIN_SNO: String(i + 1),
      DT: getFormatDt(made),
      DTTM: getDtTmNew(made),
      USR: by,
      PARTY,
      PHONE,
      STATION,
      REMARKS: works[i % works.length],
      FOLLOWACTION: closed ? 'CLOSE' : 'TASK',
      FOLLOWDT: getFormatDt(follow),
      FOLLOW_TM: onlyTime(new Date(follow)),
      TARGET_DT: getFormatDt(follow + 2 * day),
      CURRENTCALL_TYPE: complaint ? 'Complaint' : 'Service',
      COMPLAINT_NO: `${complaint ? 'COM' : 'TSK'}-${by}-${i + 1}`,
      COMPLAINT_BLNO: String(i + 1),
      ALLOCATE_TO: to,
      FOLLOWUP_USER: i % 4 ? '' : team[(i + 2) % team.length].USR,
      CLOSE_USR: closed ? to : '',
      CLOSE_DT: closed ? getFormatDt(follow + (isToday ? 0 : (i % 4) * day)) : '',
      RATING: closed ? String(3 + (i % 3)) : '',
      OTP: '',
    };
  });
}
