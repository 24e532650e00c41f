import { getFormatDt, readDate } from '../../platform/dates';
import { filled } from '../../platform/form';
import { today } from '../../platform/today';
import { GentblRow, PartyRow } from '../../session/rows';
import { PickedParty } from '../../session/user/party';
import { UserService } from '../../session/user/user.service';
import { isOfDay } from '../../shared/attendance/base-party';
import { tellChat } from '../../shared/task/notices';
import { noLocation } from '../../shared/party/party-position';
import { Refusal } from '../../shared/form/refuse';
import { shortTime } from '../../shared/visit/visit-news';
import { ToldComplaint } from '../notices';
import type { WorkEntry } from '../work-form/work-form';
import { allocated, callTypeOf, MilestoneEntry, Project, toAllocate } from './milestones';

/** The values of the form: a project whose milestones are allocated, or one milestone to which the user replies. */
export interface ProjectEntry extends Project, WorkEntry {
  party_phone: string;
  party_station: string;
  calltype: string;
  complaint_no: string;
}

const noParty = () => ({
  party: '',
  Projectname: '',
  projecttype: '',
  party_phone: '',
  party_station: '',
  party_lat: undefined,
  party_long: undefined,
  allowed_mtr: undefined,
});

export const emptyProject = (): ProjectEntry => ({
  ...noParty(),
  party_remark: '',
  allocate_to: '',
  calltype: '',
  complaint_no: '',
  remark: '',
  action: '',
  webcamImage: '',
  followdt: today(),
  alldisable: false,
});

/** The values of a picked project or, for users who work on milestones, of a picked milestone. */
export function takeProject(picked: PickedParty, { complaint_allowed, app_type }: UserService): Partial<ProjectEntry> {
  const creates = complaint_allowed === 'Y';
  const complaint_no = picked.complaint_no ?? '';
  const Projectname = (creates ? picked.gstin : picked.currentcall_type) ?? '';
  // The number of a milestone contains its call type; a complaint has a field for it.
  const calltype = app_type === 'PROJECT' ? callTypeOf(complaint_no, Projectname) : picked.currentcall_type;
  return {
    party: picked.party ?? '',
    party_lat: picked.latitude,
    party_long: picked.longitude,
    allowed_mtr: picked.allowed_mtr,
    party_phone: picked.phone ?? '',
    party_station: picked.station ?? '',
    party_remark: picked.remarks ?? '',
    Projectname,
    projecttype: (creates ? picked.type : picked.area) ?? '',
    allocate_to: creates ? '' : (picked.allocate_to ?? ''),
    calltype: creates ? '' : (calltype ?? ''),
    complaint_no: creates ? '' : complaint_no,
  };
}

/** Fills in the party at which the working day is marked. Without a row the user can choose a party again. */
export const dayProject = (row?: PartyRow): Partial<ProjectEntry> => ({
  ...noParty(),
  ...(row && {
    party: row.PARTY ?? '',
    party_lat: row.LATITUDE,
    party_long: row.LONGITUDE,
    allowed_mtr: row.ALLOWED_MTR,
    Projectname: row.CURRENTCALL_TYPE ?? '',
    projecttype: row.AREA ?? '',
    followdt: today(),
  }),
  alldisable: !!row,
});

/** The first reason why the form or its milestones can't be saved, and the field that causes it. */
export function refusal(
  entry: ProjectEntry,
  rows: MilestoneEntry[] | undefined,
  located: boolean,
  user: UserService,
): Refusal | undefined {
  const marksDay = !rows && isOfDay(entry.action);
  if (!entry.party.trim()) return ['party', 'Please select Party.'];
  if (!entry.allocate_to && !marksDay) return ['allocate_to', 'Please select Allocate To.'];
  if (!entry.calltype && !marksDay) return ['calltype', 'Please select Current Call Type.'];
  if (user.allowed_gpssave === 'Y' && !located) return ['', noLocation];
  if (!rows) return undefined;
  const free = toAllocate(rows);
  if (rows.length && !free.length) return ['calltype', 'Your Data is Already Saved.'];
  if (!free.some(({ NAME }) => NAME === entry.calltype)) return ['calltype', 'Please Select Milestone.'];
  const midnight = readDate(today()).getTime();
  const past = allocated(free).find(({ TARGET_DT }) => readDate(TARGET_DT ?? midnight).getTime() < midnight);
  return past && [past.PRODISC ?? '', `Target date of ${past.PRODISC} can not be before today`];
}

/** Identifies the record for its save key, by fields that stay the same when the user corrects others. */
export const recordOf = ({ action, party, followdt, complaint_no, calltype }: ProjectEntry): string[] =>
  isOfDay(action) ? [action, party, followdt] : complaint_no ? [complaint_no] : [calltype, party];

/** A reply to one milestone, in the format in which milestones are sent. */
export function replyEntry(entry: ProjectEntry, now = new Date()): MilestoneEntry & { DT: string } {
  const [, PRODISC] = entry.party_remark.split('#');
  return {
    NAME: entry.calltype,
    ...(PRODISC !== undefined && { PRODISC }),
    OTHREG: null,
    PREREG: null,
    YRNREG: null,
    BLNO: '1',
    YRNREG1: entry.projecttype,
    ALLOCATE_DT: '',
    TARGET_DT: '',
    CALLNO: entry.complaint_no,
    REMARKS: entry.remark,
    FOLLOWUP_DT: entry.followdt,
    FOLLOWUP_ACTION: entry.action,
    CTYPE: entry.calltype,
    DT: getFormatDt(now),
  };
}

interface Place {
  lat?: number;
  long?: number;
  distancem?: number;
}

export function projectVisit(user: UserService, entry: ProjectEntry, data: MilestoneEntry[], place: Place): string {
  const day = today();
  const own = {
    IMG: entry.webcamImage.split(',')[1],
    project_type: entry.projecttype,
    projectname: entry.Projectname,
    data: JSON.stringify(data),
  };
  const visit = {
    LLUSR: user.varUsr,
    PARTY: entry.party,
    COMPNM: user.varCompany,
    LATI: place.lat,
    LNG: place.long,
    PKGMODE: 'REGULAR',
    DEVICEDT: day,
    DT: day,
    shwfollowdt: user.shwfollowdt,
    shwfollowaction: user.shwfollowaction,
    shwpayment: user.shwpymt,
    shwamount: user.shwamt,
    typ: user.shwChkinout,
    diffmtr: place.distancem,
    ALLOCATE_TO: entry.allocate_to,
    GEN_COMPLAINT: 'N',
    GEN_COMPNO: user.complaint_allowed,
  };
  return filled(own) + user.varParam + filled(visit);
}

/** The message about allocated milestones, or about a reply. It is sent after "Dear" and the reader's name. */
function projectNews(user: UserService, entry: ProjectEntry, sent: MilestoneEntry[], now = new Date()): string {
  const dated = `Dated: ${now.getDate()}-${now.getMonth() + 1}-${now.getFullYear()} at ${shortTime(now)}`;
  if (user.complaint_allowed !== 'Y') {
    return `${user.varUsr} has replied to task ${entry.party_remark}- \n${entry.remark} \n ${dated}`;
  }
  const tasks = allocated(sent).map(
    ({ CALLNO, PRODISC, FOLLOWUP_DT, TARGET_DT }) =>
      `${CALLNO}\n${PRODISC}\nFollow Date:${FOLLOWUP_DT}\nTarget Date: ${TARGET_DT}\n \n`,
  );
  return `${user.varUsr} has allocate task to ${entry.allocate_to}. \nTask: \n${tasks.join('')}${dated}`;
}

export const toldOf = (entry: ProjectEntry): ToldComplaint => ({
  ...entry,
  party_address: '',
  party_pincode: '',
  cust_callno: '',
  allocate_phone: '',
  com_detail: [],
});

export function tellOfProject(
  user: UserService,
  entry: ProjectEntry,
  sent: MilestoneEntry[],
  chats: Record<'telgram_chatid' | 'telegram_usr', GentblRow[]>,
): void {
  if (entry.action === 'ATTENDANCE' && user.complaint_allowed !== 'Y') {
    const text = `${user.varUsr} has marked attendence on ${entry.followdt} at ${shortTime(new Date())}`;
    if (user.shwfollowdt === 'Y') for (const { PRODISC } of chats.telgram_chatid) tellChat(user, PRODISC, text);
    return;
  }
  const text = projectNews(user, entry, sent);
  for (const { NAME, PRODISC } of chats.telegram_usr) tellChat(user, PRODISC, `Dear ${NAME}, ${text}`);
}
