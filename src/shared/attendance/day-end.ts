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

/** A day that is to be ended: held by the service, or still in the queue. */
type OpenDay = CheckOutEntry & Pick<VisitRow, 'CHECKINLAT' | 'CHECKINLONG' | 'FULLDT'>;

const minute = 60_000;

/** Ends the working day from a page that has no form for it. Where one is needed, it opens the check-out page. */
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

  /** A check-out runs. */
  saving = false;
  /** The dashboard also has no fields for what some companies want to know of each day. */
  leavesFormsToPages = false;

  end = (): Promise<void> =>
    this.once(async () => {
      const isOnPath = staysHere();
      // Whoever has left the check-in may have opened it again, for a visit.
      const isHere = (): boolean => !this.page.destroyed && isOnPath();
      const rows = this.live ? await this.openRows() : [];
      if (!rows) return;
      const open = await this.openDay(rows);
      if (open) return this.close(open, isHere);
      this.user.showtoast('No open day was found.');
      // Another device, or an answer that was lost, has ended it.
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

  /** The service's open visits of today, and the start of the day that runs; nothing when it can't be asked. */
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
    // Whatever it is called: the party at which days begin may have got another name since.
    return lastStart(rows);
  }

  private async close(open: OpenDay, isHere: () => boolean): Promise<void> {
    const begun = readDate(String(open.FULLDT ?? open['dttm'] ?? '')).getTime();
    const age = Date.now() - begun;
    // An impatient tap must not end what has just begun, maybe by a clock that is some minutes ahead.
    if (age < minute && age > -clockGap) return this.user.showtoast('Please wait for a moment...');
    // No other day can begin before this one is ended.
    if (age < 0 && !(await this.endsBefore(begun))) return;
    const { shwmeter, nomachine, attendance_checkin_form } = this.user;
    const form = this.leavesFormsToPages ? attendance_checkin_form : 'N';
    // The kilometres of a day that began with a reading are paid by the last one, with a network or without.
    const isMetered = shwmeter === 'Y' && Number(open['meter_reading'] ?? open['INITIAL_METER']) > 0;
    if (this.live ? [shwmeter, nomachine, form].includes('Y') : isMetered) {
      // Whoever has gone on to another page meanwhile stays there.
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

  /** One of both clocks was wrong, and only the user knows which. */
  private endsBefore(begun: number): Promise<boolean> {
    const clocks = `The day began at ${getDtTm12(begun)}, but this device's clock says ${getDtTm12(Date.now())}.`;
    return confirmed(this.user, { message: `${clocks} Do you want to end it now?` });
  }

  /** Where the user is, seen from the party at which the day began. The page goes on to measure to its own. */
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
    const { vis_followaction, vis_followdt } = await readVisibility(this.storage, 'Y');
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

/** The service explains some refusals in a text of their own. */
export const refusalOf = ({ nomachine }: UserService, { message, alert_message }: CheckOutReply): string =>
  (nomachine === 'Y' ? message : alert_message) ?? message ?? '';
