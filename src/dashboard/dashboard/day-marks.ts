import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { getDtTmNew, getFormatDt } from '../../platform/dates';
import { newLocalNumber } from '../../session/local-number';
import { OfflineService } from '../../session/offline/offline.service';
import { PartyMaster } from '../../session/party-master';
import { GentblRow, PartyRow } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { answerOf, answerToSave } from '../../shared/answer';
import { baseName, baseParty, DayAction } from '../../shared/attendance/base-party';
import { DayEnd } from '../../shared/attendance/day-end';
import { askDay } from '../../shared/attendance/day-question';
import { OpenVisits } from '../../shared/open-visits.service';
import { Overlays } from '../../shared/overlays.service';
import { PartyPosition } from '../../shared/party-position';
import { LeaveDatesResult } from '../../shared/popover/dates/leave-dates.component';
import { dayStartNews, leaveNews, tellOfVisit, VisitNews } from '../../shared/visit-news';
import { markedRemark, queuedVisit, Visit, visitRequest } from '../../shared/visit-record';
import { DayState } from './day-state';
import { DashboardStart } from './start-up';

type Period = { from: string; to: string };

/** What a user marks of a day from the dashboard: its start, its end, or a leave. */
@Injectable()
export class DayMarks {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly offservice = inject(OfflineService);
  private readonly visits = inject(OpenVisits);
  private readonly parties = inject(PartyMaster);
  private readonly place = inject(PartyPosition);
  private readonly overlays = inject(Overlays);
  private readonly nav = inject(NavController);
  private readonly day = inject(DayState);
  private readonly dayEnd = inject(DayEnd);
  private readonly start = inject(DashboardStart);
  private readonly key = new SaveKey();
  private saving = false;

  constructor() {
    this.dayEnd.leavesFormsToPages = true;
  }

  /** A mark is on its way. */
  get disable_save(): boolean {
    return this.saving || this.dayEnd.saving;
  }

  private get live(): boolean {
    return this.user.live_offline === 'LIVE';
  }

  /** A tap on the Attendance tile. */
  async attendance(): Promise<void> {
    const { attendancetime, att_error_msg, out_attendancetime, resume_time, startday_detail, begun } = this.day;
    if (resume_time || startday_detail || this.disable_save) return;
    if (attendancetime === 'Wait..') {
      return this.user.showtoast(this.live ? 'Please wait for a moment...' : 'Please Sync Data...');
    }
    if (attendancetime === 'ERROR') {
      this.user.showtoast(att_error_msg || 'Please do Reload Settings');
      // What only failed may work now.
      return att_error_msg ? undefined : this.day.checkattd();
    }
    const choice = await askDay(this.user, { begun: begun ? attendancetime : '', ended: out_attendancetime });
    if (choice === 'START') await this.once(() => this.mark('ATTENDANCE'));
    if (choice === 'LEAVE') await this.selectleavedate();
    if (choice === 'END') {
      // The next start is another one, also on the same day.
      this.key.renew();
      await this.dayEnd.end();
    }
  }

  private async selectleavedate(): Promise<void> {
    const [period] = (await this.overlays.panel<LeaveDatesResult>('LEAVE_DATE')) ?? [];
    if (period) await this.once(() => this.mark('ON LEAVE', period));
  }

  private async once(save: () => Promise<unknown>): Promise<void> {
    if (this.disable_save) return;
    this.saving = true;
    try {
      await save();
    } finally {
      this.saving = false;
    }
  }

  // The start of a day, and a leave

  private async mark(action: DayAction, leave: Period = { from: '', to: '' }): Promise<void> {
    const party = await this.takeBase(action);
    if (!party) return;
    if (this.wantsForm(action)) {
      this.user.ATTENDANCE_DASH = 'Y';
      return void (await this.nav.navigateForward('/checkin'));
    }
    const refusal = this.tooFar(party) || this.nowhere();
    if (refusal) return this.user.showtoast(refusal);
    if (action === 'ATTENDANCE' && !(await this.mayStart(leave))) return;

    const visit = await this.record(action, party.PARTY ?? '', leave);
    if (!this.live) return this.queue(visit);
    const key = this.key.pairFor(action, visit.followdt, leave.from, leave.to);
    const request = this.user.saveVisit(visitRequest(this.user, visit, 'DASHBOARD') + key, action);
    const answer = await answerToSave(this.user, request, () => this.once(() => this.mark(action, leave)));
    if (!answer) return;
    this.user.showtoast(answer.message ?? '');
    if (answer.status !== 'Success') return;
    this.key.renew();
    await Promise.all([this.tell(action, visit, party, leave), this.day.checkattd()]);
  }

  /** The party at which days begin, with its distance from here. */
  private async takeBase(action: DayAction): Promise<PartyRow | undefined> {
    if (!(await this.storage.has('PARTYLIST'))) {
      this.user.showtoast('Please wait for a moment.');
      if (this.live) void this.start.loadParties();
      return undefined;
    }
    const name = baseName(this.user, action);
    const { rows } = await this.parties.read();
    const party = baseParty(rows, name);
    if (!party) this.user.showtoast(`The party ${name || 'for your attendance'} is missing. Please Reload Settings.`);
    else this.measure(party.LATITUDE, party.LONGITUDE);
    return party;
  }

  private measure(latitude: PartyRow['LATITUDE'], longitude: PartyRow['LONGITUDE']): void {
    const { place } = this;
    Object.assign(place, { party_lat: latitude, party_long: longitude });
    if (place.lat !== undefined && place.long !== undefined) {
      place.diffkm({ latitude: place.lat, longitude: place.long });
    }
  }

  /**
   * The check-in page asks for a meter, a photo or the transport; without a network nobody does. It knows only the start
   * of a day, which a leave must not become.
   */
  private wantsForm(action: DayAction): boolean {
    const { attendance_checkin_form, shwmeter, nomachine } = this.user;
    return this.live && action === 'ATTENDANCE' && [attendance_checkin_form, shwmeter, nomachine].includes('Y');
  }

  private tooFar({ ALLOWED_MTR }: PartyRow): string {
    const limited = this.user.filter_gentbl('ALLOWED METER CHECK')[0]?.PRODISC === 'Y';
    const { distancem = 0, location_msg } = this.place;
    const far = limited && !location_msg && Number(ALLOWED_MTR) > 0 && distancem > Number(ALLOWED_MTR);
    return far ? "you're not inside allowed meter range." : '';
  }

  private nowhere(): string {
    const needed = this.user.allowed_gpssave === 'Y' && this.place.got_location !== 'YES';
    return needed ? 'Location not available' : '';
  }

  /** Another device may have begun the day meanwhile, or an answer that was lost. The tile then shows it. */
  private async mayStart(leave: Period): Promise<boolean> {
    const again = () => this.once(() => this.mark('ATTENDANCE', leave));
    const state = this.live ? await answerOf(this.user, this.user.checkattend(), again) : await this.visits.day();
    if (state?.status && state.status !== 'Success') {
      this.user.showtoast(state.message ?? '');
      this.day.set_checkattend(state);
    }
    return state?.status === 'Success';
  }

  private async record(action: DayAction, party: string, { from, to }: Period): Promise<Visit> {
    const now = getDtTmNew(Date.now());
    const { varUsr } = this.user;
    const remark =
      action === 'ATTENDANCE' ? `Attendance marked by ${varUsr} at ${now}` : `${varUsr} is on Leave, Marked at ${now}`;
    return {
      party,
      action,
      followdt: getFormatDt(Date.now()),
      leave_from: from,
      leave_to: to,
      remark: await this.marked(remark),
      ...this.here(),
    };
  }

  private marked = async (remark: string): Promise<string> =>
    markedRemark(this.user, remark, await this.storage.get<string>('platform_type'));

  private here = (): Pick<PartyPosition, 'lat' | 'long' | 'distancem'> => {
    const { lat, long, distancem } = this.place;
    return { lat, long, distancem };
  };

  private async queue(visit: Visit): Promise<void> {
    const entry = queuedVisit(this.user, visit, await newLocalNumber(this.storage));
    if (visit.action === 'ATTENDANCE') this.day.set_checkattend(await this.visits.startDay(entry));
    else await this.offservice.updateList('formData', list => [...list, entry]);
    this.user.showtoast('Saved Successfully.');
  }

  private async tell(action: DayAction, { party, followdt }: Visit, row: PartyRow, leave: Period): Promise<void> {
    if (action === 'ATTENDANCE') {
      return this.user.shwfollowdt === 'Y' ? this.send(dayStartNews(party, followdt), row) : undefined;
    }
    const lists = await firstValueFrom(this.user.gettelegram('TELEGRAM CHATID')).catch(() => undefined);
    if (lists?.['TELEGRAM_USR']?.length) this.send(leaveNews(party, leave.from, leave.to), row);
  }

  private send(news: VisitNews, { ALLOWED_MTR: allowed_mtr }: PartyRow): void {
    const chats = this.user.filter_gentbl('TELEGRAM CHATID').filter(({ YREGISTER }: GentblRow) => YREGISTER === 'Y');
    tellOfVisit(this.user, chats, news, { ...this.place, allowed_mtr });
  }
}
