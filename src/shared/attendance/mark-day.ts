import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { getDtTmNew, getFormatDt, gettmonlyAMPM } from '../../platform/dates';
import { filled } from '../../platform/form';
import { newLocalNumber } from '../../session/local-number';
import { OfflineService } from '../../session/offline/offline.service';
import { PartyMaster } from '../../session/party-master';
import { PartyRow, StatusReply } from '../../session/rows';
import { AttendanceState } from '../../session/rows/attendance';
import { SaveKey } from '../../session/save-key';
import { Session } from '../../session/session.service';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import type { VisitSaveReply } from '../../session/user/party-calls';
import { answerToSave } from '../request/answer';
import { Period } from '../report/periods';
import { OpenVisits } from '../visit/open-visits.service';
import { worksOnOwn } from '../task/own-work';
import { PartyPosition } from '../party/party-position';
import { startOfDayRecord } from '../party/party-record';
import { attendanceNews, leaveNews, tellOfVisit, VisitNews, VisitPlace } from '../visit/visit-news';
import { markedRemark, queuedVisit, Visit, visitRequest } from '../visit/visit-record';
import { baseName, baseParty, DayAction } from './base-party';
import { WorkingDay } from './working-day';

/** The start of a day or a leave, as a page hands it over. */
export interface DayMark {
  action: DayAction;
  party: PartyRow;
  leave?: Period;
  /** In whose order the record is written. */
  writer: 'CHECKIN' | 'DASHBOARD';
  /** What the page's form adds: call type, transport, meter, photo, or another remark. */
  own?: Partial<Visit>;
  /** Repeats it after a failure. */
  again: () => unknown;
}

/** What the service answered to a mark, or that it waits in this device's queue. */
export type Marked = VisitSaveReply | 'QUEUED';

/** What the service will say of a day that it has just taken. */
const begunDay = ({ mode_transport, mode_transport_rs }: Visit): AttendanceState => ({
  status: 'Error',
  datetime: getDtTmNew(Date.now()),
  time: gettmonlyAMPM(new Date()),
  DETAIL: { TRANSPORT_MODE: mode_transport, TRANSPORT_MODE_RS: mode_transport_rs },
});

/** So long, in milliseconds, a mark waits for the settings and parties. */
const patience = 10_000;

/** Marks the start of a day, or a leave, for whichever page asked the user. `DayEnd` marks the end. */
@Injectable()
export class MarkDay {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly offservice = inject(OfflineService);
  private readonly visits = inject(OpenVisits);
  private readonly parties = inject(PartyMaster);
  private readonly session = inject(Session);
  private readonly place = inject(PartyPosition);
  private readonly day = inject(WorkingDay);
  /** A form takes it along to the camera, and renews it when a day is ended. */
  readonly key = new SaveKey();
  private readonly partyKey = new SaveKey();

  private get live(): boolean {
    return this.user.live_offline === 'LIVE';
  }

  /**
   * The party at which the user's days begin, with its distance from here. Some lists can't hold it, and without a network
   * none can be made where the company has named none: there its name will do, and no distance counts. Where it is
   * missing, `standIn` makes one.
   */
  async base(action: DayAction, standIn = this.standIn): Promise<PartyRow | undefined> {
    let listed = await this.listed(action);
    // It may have got another name since the settings came, or since the parties did. A first party isn't on the list yet.
    if (!listed && this.live && !this.isUnlisted && (baseName(this.user, action) || !(await this.hasParties()))) {
      // What didn't come proves nothing missing.
      if (!(await this.reload())) return void this.user.showtoast('Please check your internet Connection');
      listed = await this.listed(action);
    }
    const name = baseName(this.user, action);
    const hasName = this.isUnlisted || (!this.live && !name);
    const party = listed ?? (hasName ? { PARTY: name || ' Start of Day' } : await standIn());
    if (party) this.place.measureTo(party.LATITUDE ?? null, party.LONGITUDE);
    return party;
  }

  /** Tells whether all of it came. On a slow line it goes on behind its user, who doesn't have to wait for it. */
  private async reload(): Promise<boolean> {
    let came = false;
    const heard = this.session.reloaded.subscribe(() => (came = true));
    this.user.showtoast('Please wait for a moment.');
    await Promise.race([this.session.reload(), new Promise(done => setTimeout(done, patience))]);
    heard.unsubscribe();
    return came;
  }

  private async listed(action: DayAction): Promise<PartyRow | undefined> {
    return baseParty((await this.parties.read()).rows, baseName(this.user, action));
  }

  private get isUnlisted(): boolean {
    return worksOnOwn(this.user) || this.user.fix_party === 'Y';
  }

  hasParties = async (): Promise<boolean> => (await this.parties.read()).rows.length > 0;

  /** The company has no party at which days begin. */
  readonly standIn = async (): Promise<PartyRow | undefined> => {
    const { user, place } = this;
    // One row alone would pass for the whole list.
    if (!(await this.hasParties())) return void user.showtoast('Parties not exist. Please add one first.');
    const data = startOfDayRecord(user.varUsr, place);
    const body = user.getvarParam() + filled({ data: JSON.stringify(data) }) + this.partyKey.pair;
    const answer = await answerToSave(user, user.servicecall<StatusReply>(body, `${user.varUrl}acsmaster_wbdlr.php`));
    // Who works without a network sees no banner.
    if (!answer) return this.live ? undefined : void user.showtoast('Please check your internet Connection');
    if (answer.STATUS !== 'success') return void user.showtoast(answer.MESSAGE ?? '');
    const { lat, long } = place;
    const row: PartyRow = {
      PARTY: data.party,
      STATION: '',
      TERRITORY: 'Wholesaler',
      ALLOWED_MTR: null,
      LATITUDE: lat === undefined ? null : String(lat),
      LONGITUDE: long === undefined ? null : String(long),
    };
    await this.offservice.updateList('PARTYLIST', list => [...list, row]);
    user.showtoast('Start of day Party Created Successfully.');
    return row;
  };

  remark(action: DayAction): string {
    const now = getDtTmNew(Date.now());
    const { varUsr } = this.user;
    return action === 'ATTENDANCE'
      ? `Attendance marked by ${varUsr} at ${now}`
      : `${varUsr} is on Leave, Marked at ${now}`;
  }

  /** Saves the mark. Nothing comes back where it was refused or couldn't be sent; the user then knows why. */
  async save(mark: DayMark): Promise<Marked | undefined> {
    const { action, writer, again } = mark;
    if (action === 'ATTENDANCE' && !(await this.mayStart(again))) return undefined;
    const visit = await this.record(mark);
    if (!this.live) return this.queue(visit);
    const key = this.key.pairFor(action, visit.followdt, visit.leave_from, visit.leave_to);
    const request = this.user.saveVisit(visitRequest(this.user, visit, writer) + key, action);
    const answer = await answerToSave(this.user, request, again);
    if (!answer) return undefined;
    this.user.showtoast(answer.message ?? '');
    if (answer.status !== 'Success') return undefined;
    this.key.renew();
    // It is saved: what follows holds up nobody.
    if (action === 'ATTENDANCE') this.day.set_checkattend(begunDay(visit));
    void this.day.checkattd();
    void this.tell(visit, mark);
    return answer;
  }

  /** Another device may have begun the day meanwhile, or an answer that was lost. The page then shows it. */
  private async mayStart(again: () => unknown): Promise<boolean> {
    const state = this.live
      ? await answerToSave(this.user, this.user.checkattend(), again)
      : ((await this.visits.day()) ?? { status: 'Success' });
    if (!state || state.status === 'Success') return !!state;
    this.user.showtoast(state.message ?? '');
    this.day.set_checkattend(state);
    return false;
  }

  private async record({ action, party, leave, own }: DayMark): Promise<Visit> {
    const { lat, long, distancem } = this.place;
    const remark = own?.remark ?? this.remark(action);
    return {
      followdt: getFormatDt(Date.now()),
      ...own,
      party: party.PARTY ?? '',
      action,
      leave_from: leave?.from ?? '',
      leave_to: leave?.to ?? '',
      remark: markedRemark(this.user, remark, await this.storage.get<string>('platform_type')),
      lat,
      long,
      distancem,
    };
  }

  private async queue(visit: Visit): Promise<'QUEUED'> {
    const entry = queuedVisit(this.user, visit, await newLocalNumber(this.storage));
    if (visit.action === 'ATTENDANCE') this.day.set_checkattend(await this.visits.startDay(entry));
    else await this.offservice.updateList('formData', list => [...list, entry]);
    this.user.showtoast('Saved Successfully.');
    return 'QUEUED';
  }

  private async tell({ party, followdt }: Visit, { action, party: row, leave }: DayMark): Promise<void> {
    // Its page may measure to the next party by the time when the chats are known.
    const place = { ...this.place, allowed_mtr: row.ALLOWED_MTR };
    if (action === 'ATTENDANCE') {
      if (this.user.shwfollowdt === 'Y') this.send(attendanceNews(party, followdt), place);
      return;
    }
    const lists = await firstValueFrom(this.user.gettelegram('TELEGRAM CHATID')).catch(() => undefined);
    if (lists?.['TELEGRAM_USR']?.length) this.send(leaveNews(party, leave?.from ?? '', leave?.to ?? ''), place);
  }

  private send(news: VisitNews, place: VisitPlace): void {
    const chats = this.user.filter_gentbl('TELEGRAM CHATID').filter(({ YREGISTER }) => YREGISTER === 'Y');
    tellOfVisit(this.user, chats, news, place);
  }
}
