import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { getDtTmNew, getFormatDt, gettmonlyAMPM } from '../../platform/dates';
import { filled } from '../../platform/form';
import { newLocalNumber } from '../../session/local-number';
import { OfflineService } from '../../session/offline/offline.service';
import { PartyMaster } from '../../session/party-master';
import { GentblRow, PartyRow, StatusReply } from '../../session/rows';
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
import { baseName, baseParty, DayAction, isSameParty } from './base-party';
import { WorkingDay } from './working-day';

/** A start of a day or a leave that a page wants to save. */
export interface DayMark {
  action: DayAction;
  party: PartyRow;
  leave?: Period;
  /** The order of the request's fields, which differs between the check-in page and the dashboard. */
  writer: 'CHECKIN' | 'DASHBOARD';
  /** Fields from the page's form: call type, transport, meter reading, photo, or a remark that replaces the default. */
  own?: Partial<Visit>;
  /** Saves the mark again when the user taps Retry after a failure. */
  again: () => unknown;
}

/** The server's response to a mark, or "QUEUED" if the mark waits on this device for upload. */
export type Marked = VisitSaveReply | 'QUEUED';

/** The state that the server will report for the day that it has just saved. */
const begunDay = ({ mode_transport, mode_transport_rs }: Visit): AttendanceState => ({
  status: 'Error',
  datetime: getDtTmNew(Date.now()),
  time: gettmonlyAMPM(new Date()),
  DETAIL: { TRANSPORT_MODE: mode_transport, TRANSPORT_MODE_RS: mode_transport_rs },
});

/** How long a mark waits for a reload of the settings and parties, in milliseconds. */
const patience = 10_000;

/**
 * The settings that a running reload replaces, because their base party was missing in the party list. They may name an
 * outdated one. Pages share them: a user who couldn't start the day on the dashboard may try it in the check-in.
 */
let replaced: readonly GentblRow[] | undefined;

/** Marks the start of a day or a leave, for every page that offers it. `DayEnd` marks the end. */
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
  /** The check-in form stores this key while the user is at the camera. Pages renew it when the user ends a day. */
  readonly key = new SaveKey();
  private readonly partyKey = new SaveKey();

  private get live(): boolean {
    return this.user.live_offline === 'LIVE';
  }

  /**
   * Returns the party at which the user's days begin, and measures the distance to it. A party with only a name is
   * enough if the list can't contain it (`isUnlisted`), or if the user works offline and the company has no base party.
   * Otherwise `standIn` creates the missing party.
   */
  async base(action: DayAction, standIn = this.standIn): Promise<PartyRow | undefined> {
    let listed = await this.listed(action);
    if (this.live && (await this.mayBeOutdated(action, listed))) {
      // Whoever has a base party of his own doesn't depend on the settings.
      if (this.user.hasSettings && !this.user.base_location?.trim()) replaced ??= this.user.gentbl_online_data;
      const known = replaced;
      const isFresh = await this.reload();
      listed = await this.listed(action);
      // Without a fresh list, the base party can't be known to be missing, so no other takes its place. On a slow
      // connection, the settings and the party may have arrived before the rest of the reload, which is enough.
      const hasNewSettings = this.user.hasSettings && this.user.gentbl_online_data !== known;
      if (!isFresh && !(hasNewSettings && this.isSure(action, listed)))
        return void this.user.showtoast('Please check your internet Connection');
    }
    const name = baseName(this.user, action);
    const hasName = this.isUnlisted || (!this.live && !name);
    const party = listed ?? (hasName ? { PARTY: name || ' Start of Day' } : await standIn());
    if (party) this.place.measureTo(party.LATITUDE ?? null, party.LONGITUDE);
    return party;
  }

  /** Whether a reload of the settings and the parties may bring another base party than the listed one. */
  private async mayBeOutdated(action: DayAction, listed?: PartyRow): Promise<boolean> {
    // If the settings failed to load, the base party's name is unknown, and the fallback party would take its place.
    if (!this.user.hasSettings || this.user.gentbl_online_data === replaced) return true;
    // The party may have been renamed since the settings or the party list were downloaded. An empty list may lack the
    // company's first party, which was added since.
    return !listed && !this.isUnlisted && (!!baseName(this.user, action) || !(await this.hasParties()));
  }

  /** Whether no newer list can bring a better base party: it is the one that the settings name, or can't be listed. */
  private isSure(action: DayAction, listed?: PartyRow): boolean {
    const name = baseName(this.user, action);
    return listed ? !name || isSameParty(listed.PARTY, name) : this.isUnlisted;
  }

  /** Reloads settings and parties; true if all arrived in time. On a slow connection this goes on in the background. */
  private async reload(): Promise<boolean> {
    let came = false;
    const heard = this.session.reloaded.subscribe(() => (came = true));
    this.user.showtoast('Please wait for a moment.');
    const reload = this.session.reload().finally(() => (replaced = undefined));
    await Promise.race([reload, new Promise(done => setTimeout(done, patience))]);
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

  /** Creates the fallback party, at which days begin if the base party is missing. */
  readonly standIn = async (): Promise<PartyRow | undefined> => {
    const { user, place } = this;
    // If the list is empty, the new row alone would be taken for the complete list.
    if (!(await this.hasParties())) return void user.showtoast('Parties not exist. Please add one first.');
    const data = startOfDayRecord(user.varUsr, place);
    const body = user.getvarParam() + filled({ data: JSON.stringify(data) }) + this.partyKey.pair;
    const answer = await answerToSave(user, user.servicecall<StatusReply>(body, `${user.varUrl}acsmaster_wbdlr.php`));
    // In offline mode the network banner disappears after a moment, so a toast reports the failure, too.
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

  /** Saves the mark. Returns undefined if it was refused or couldn't be sent; the user has been told why. */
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
    // The mark is saved, so the page needn't wait for the rest.
    if (action === 'ATTENDANCE') this.day.set_checkattend(begunDay(visit));
    void this.day.checkattd();
    void this.tell(visit, mark);
    return answer;
  }

  /**
   * Checks that no day is running yet: one may have been started on another device, or by a request whose response was
   * lost. The page then shows that day.
   */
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
    // Copied now: by the time the chats are loaded, the page may measure the distance to another party.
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
