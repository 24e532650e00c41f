import { DestroyRef, inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { map } from 'rxjs';
import { getDtTm12, getDtTmNew, getFormatDt, readDate } from '../../platform/dates';
import { filled, stamp } from '../../platform/form';
import { staysHere } from '../../platform/windows';
import { CheckOutEntry } from '../../session/offline/entries';
import { PartyMaster } from '../../session/party-master';
import { VisitRow } from '../../session/rows';
import { CheckOutReply } from '../../session/rows/attendance';
import { SaveKey } from '../../session/save-key';
import { AppStorage } from '../../session/storage';
import { confirmed } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { answerToSave, orEmpty } from '../request/answer';
import { checkOutStamp, OpenVisits } from '../visit/open-visits.service';
import { distanceTo } from '../party/distance';
import { partyNamed } from '../party/find-party';
import { noLocation, PartyPosition } from '../party/party-position';
import { readVisibility } from '../visit/visibility';
import { dayOutNews, shortTime, tellOfVisit, VisitPlace } from '../visit/visit-news';
import { markedRemark } from '../visit/visit-record';
import { clockGap, lastStart } from './day-state';
import { WorkingDay } from './working-day';

/** The start of the day that is to be ended, from the server or from the upload queue. */
type OpenDay = CheckOutEntry & Pick<VisitRow, 'CHECKINLAT' | 'CHECKINLONG' | 'FULLDT'>;

const minute = 60_000;

/** Ends the working day from pages without a check-out form. Where a form is required, it opens the check-out page. */
@Injectable()
export class DayEnd {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly visits = inject(OpenVisits);
  private readonly parties = inject(PartyMaster);
  private readonly place = inject(PartyPosition);
  private readonly day = inject(WorkingDay);
  private readonly nav = inject(NavController);
  private readonly page = inject(DestroyRef);
  private readonly key = new SaveKey();

  /** True while the end of the day is being saved. */
  saving = false;
  /** Set by the dashboard, which has no attendance form: if the company requires one, the check-out page opens. */
  leavesFormsToPages = false;

  end = (): Promise<void> =>
    this.once(async () => {
      const isOnPath = staysHere();
      // The path alone isn't enough: the user may have left the check-in page and opened it again, for a visit.
      const isHere = (): boolean => !this.page.destroyed && isOnPath();
      const rows = this.live ? await this.openRows() : [];
      if (!rows) return;
      const open = await this.openDay(rows);
      if (open) return this.close(open, isHere);
      this.user.showtoast('No open day was found.');
      // The day was ended on another device, or by a request whose response was lost.
      return this.day.checkattd();
    });

  private async once(action: () => Promise<void>): Promise<void> {
    if (this.saving) return;
    this.saving = true;
    try {
      await action();
    } finally {
      this.saving = false;
    }
  }

  private get live(): boolean {
    return this.user.live_offline === 'LIVE';
  }

  /** Today's open visits and the start of the running day, from the server. Undefined if the request fails. */
  private openRows(): Promise<OpenDay[] | undefined> {
    const { varUsr: LLUSR, varComp: COMPNM, varUrl } = this.user;
    const body = this.user.getvarParam() + filled({ LLUSR, COMPNM, typ: 'CHECKOUT' }) + stamp();
    const request = this.user.servicecall<OpenDay[]>(body, `${varUrl}end_of_day.php`);
    return answerToSave(this.user, request.pipe(map(orEmpty)), this.end);
  }

  private async openDay(rows: OpenDay[]): Promise<OpenDay | undefined> {
    if (!this.live) {
      const state = await this.visits.day();
      return (state?.status === 'Error' && state.data) || undefined;
    }
    // The start is found by its action: the party at which the day began may have been renamed since.
    return lastStart(rows);
  }

  private async close(open: OpenDay, isHere: () => boolean): Promise<void> {
    const begun = readDate(String(open.FULLDT ?? open['dttm'] ?? '')).getTime();
    const age = Date.now() - begun;
    // A hasty second tap must not end a day that has just begun. If the clocks differ by some minutes, its start may
    // even lie in the future.
    if (age < minute && age > -clockGap) return this.user.showtoast('Please wait for a moment...');
    // The start lies far in the future, so one of the clocks was wrong. The user may still end the day, since no other
    // one can begin before that.
    if (age < 0 && !(await this.endsBefore(begun))) return;
    const { shwmeter, nomachine, attendance_checkin_form } = this.user;
    const form = this.leavesFormsToPages ? attendance_checkin_form : 'N';
    // A day that began with a meter reading must end with one: the kilometres between them are paid.
    const isMetered = shwmeter === 'Y' && Number(open['meter_reading'] ?? open['INITIAL_METER']) > 0;
    if (this.live ? [shwmeter, nomachine, form].includes('Y') : isMetered) {
      // The user may have opened another page meanwhile. Don't take them away from it.
      if (!isHere()) return this.user.showtoast('Your day is not ended yet. Please mark its end again.');
      this.user.ATTENDANCE_DASH = 'Y';
      await this.nav.navigateForward(this.live ? '/checkout' : '/checkout-offline', {
        state: { PARTY: open.PARTY, SNO: open.SNO },
      });
      return;
    }
    await this.place.bringUpToDate();
    const at = await this.placeFrom(open.PARTY);
    const { allowed_gpssave, allowed_withoutgps, varUsr } = this.user;
    if (allowed_gpssave === 'Y' && allowed_withoutgps !== 'Y' && this.place.got_location !== 'YES') {
      return this.place.tellRefusal(noLocation);
    }
    const text = `${varUsr} has marked Check-Out From ${open.PARTY} at ${shortTime(new Date())}`;
    const remark = markedRemark(this.user, text, await this.storage.get('platform_type'));
    if (this.live) return this.post(open, remark, at);
    const state = await this.visits.endDay(open, {
      ...checkOutStamp(remark, at),
      FOLLOWDT: getFormatDt(Date.now()),
    });
    if (state) this.day.set_checkattend(state);
    this.user.showtoast('Store Visits in Storage here..- Save pending');
    this.user.showtoast('Saved Successfully.');
  }

  /** Asks whether to end a day that seems to begin in the future: only the user knows which clock was wrong. */
  private endsBefore(begun: number): Promise<boolean> {
    const clocks = `The day began at ${getDtTm12(begun)}, but this device's clock says ${getDtTm12(Date.now())}.`;
    return confirmed(this.user, { message: `${clocks} Do you want to end it now?` });
  }

  /**
   * The user's position and its distance from the party at which the day began. Doesn't change `PartyPosition`, which
   * measures the distance to the page's own party.
   */
  private async placeFrom(name?: string) {
    const party = partyNamed((await this.parties.read()).rows, name);
    const { LATITUDE: party_lat = null, LONGITUDE: party_long, ALLOWED_MTR: allowed_mtr } = party ?? {};
    const { lat, long } = this.place;
    const isKnown = lat !== undefined && long !== undefined;
    const distance = isKnown && distanceTo(party_lat, party_long, { latitude: lat, longitude: long });
    return { lat, long, party_lat, party_long, allowed_mtr, ...distance } satisfies VisitPlace;
  }

  private async post(open: OpenDay, remark: string, place: VisitPlace): Promise<void> {
    const { user } = this;
    const { vis_followaction, vis_followdt } = await readVisibility(user, 'Y');
    const followdt = getFormatDt(Date.now());
    const fields = {
      vis_followaction,
      vis_followdt,
      followdt,
      followaction: 'ATTENDANCE',
      LLUSR: user.varUsr,
      COMPNM: user.varComp,
      PARTY: open.PARTY,
      SNO: open.SNO,
      CHECKOUTRMK: remark,
      CHECKOUTLAT: place.lat,
      CHECKOUTLONG: place.long,
      typ: 'CHECKOUT',
      CHECKINLAT: open.CHECKINLAT,
      CHECKINLONG: open.CHECKINLONG,
      COUTDEVDT: getDtTmNew(Date.now()),
      diffmtr: place.distancem,
      NOMACHINE: user.nomachine,
    };
    const body = user.getvarParam() + filled(fields) + stamp() + this.key.pairFor(open.SNO);
    const request = user.servicecall<CheckOutReply>(body, `${user.varUrl}checkout.php`);
    const answer = await answerToSave(user, request, () => this.once(() => this.post(open, remark, place)));
    if (!answer) return;
    if (answer.status !== 'Success' && answer.alert) return user.showAlert('', refusalOf(user, answer));
    user.showtoast(answer.message ?? '');
    if (answer.status !== 'Success') return;
    const chats = user.filter_gentbl('TELEGRAM CHATID').filter(({ YREGISTER }) => YREGISTER === 'Y');
    tellOfVisit(user, chats, dayOutNews(open.PARTY ?? ''), place);
    await this.day.checkattd();
  }
}

/** The reason why a check-out was refused. Some responses have a separate text for it. */
export const refusalOf = ({ nomachine }: UserService, { message, alert_message }: CheckOutReply): string =>
  (nomachine === 'Y' ? message : alert_message) ?? message ?? '';
