import { inject, Injectable } from '@angular/core';
import { getDtTmNew1, gettmonlyAMPM } from '../../platform/dates';
import { newLocalNumber } from '../../session/local-number';
import { OfflineService } from '../../session/offline/offline.service';
import { SaveKey } from '../../session/save-key';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../../shared/answer';
import { WorkingDay } from '../../shared/attendance/working-day';
import { OpenVisits } from '../../shared/open-visits.service';
import { PartyPosition } from '../../shared/party-position';
import { base64Of } from '../../shared/photo-trip.service';
import { checkInNews, dayStartNews, leaveNews, tellOfVisit } from '../../shared/visit-news';
import { markedRemark, queuedVisit, Visit, visitRequest } from '../../shared/visit-record';
import { sync_attendance } from '../attendance-copy';
import { storePhoto, storesPhotos } from '../../shared/photo-store';
import { CheckinEntry } from './checkin-entry';
import { CheckinLists } from './checkin-lists';
import { CheckinParty } from './checkin-party';

/** Records a check-in that has passed its checks: with the service, or in the queue of this device. */
@Injectable()
export class CheckinSaving {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly offservice = inject(OfflineService);
  private readonly visits = inject(OpenVisits);
  private readonly day = inject(WorkingDay);
  private readonly lists = inject(CheckinLists);
  private readonly party = inject(CheckinParty);
  private readonly place = inject(PartyPosition);
  readonly key = new SaveKey();

  save_message = '';

  private async visitOf(entry: CheckinEntry, followdt: string): Promise<Visit> {
    const { webcamImage, remark, ...values } = entry;
    const { lat, long, distancem } = this.place;
    const platform = await this.storage.get<string>('platform_type');
    return {
      ...values,
      followdt,
      lat,
      long,
      distancem,
      remark: markedRemark(this.user, remark, platform),
      img: webcamImage && base64Of(webcamImage),
    };
  }

  /** Whether the visit is saved, and whether its photo went to the store after it. */
  async post(entry: CheckinEntry, followdt: string, again: () => unknown): Promise<'SAVED' | 'UPLOADED' | undefined> {
    const { user } = this;
    const visit = await this.visitOf(entry, followdt);
    this.save_message = visit.img ? 'Saving and Uploading Image...' : 'Please wait...';
    const own = { ...visit, img: user.camera_cloud_yn === 'Y' ? '' : visit.img };
    const request = user.saveVisit(visitRequest(user, own, 'CHECKIN') + this.key.pair, entry.action);
    const answer = await answerToSave(user, request, again);
    if (!answer) return undefined;
    user.showtoast(answer.message ?? '');
    if (answer.status !== 'Success') return undefined;
    this.key.renew();

    const { DT: dt, sno } = answer;
    if (entry.action === 'ATTENDANCE') {
      if (user.nomachine === 'Y') this.copyDay(entry, dt);
      const time = gettmonlyAMPM(new Date());
      this.day.set_checkattend({ status: 'Error', time, datetime: dt });
    }
    this.tell(entry, followdt);
    if (!visit.img || !storesPhotos(user)) return 'SAVED';
    this.save_message = 'Uploading Image..';
    await storePhoto(user, { sno, kind: 'checkin' }, visit.img);
    return 'UPLOADED';
  }

  private copyDay({ party, calltype }: CheckinEntry, dt?: string): void {
    const { lat, long } = this.place;
    const atddt = this.day.attendancedatetime;
    sync_attendance(this.user, { dt, atdtyp: 'IN', atddt, party, calltype, lat, long });
  }

  private tell(entry: CheckinEntry, followdt: string): void {
    const { user, lists } = this;
    const place = { ...this.place, allowed_mtr: this.party.allowed_mtr };
    if (entry.action === 'ATTENDANCE') {
      if (user.shwfollowdt !== 'Y') return;
      tellOfVisit(user, lists.telgram_chatid, dayStartNews(entry.party, followdt), place);
    } else if (!lists.telegram_usr.length) return;
    else if (entry.action === 'ON LEAVE') {
      tellOfVisit(user, lists.telgram_chatid, leaveNews(entry.party, entry.leave_from, entry.leave_to), place);
    } else tellOfVisit(user, lists.telegram_usr, checkInNews(entry), place);
  }

  /** Keeps the visit on the device until its user uploads it. */
  async queue(entry: CheckinEntry, followdt: string): Promise<void> {
    const now = new Date();
    const visit = await this.visitOf(entry, followdt);
    const queued = queuedVisit(this.user, visit, await newLocalNumber(this.storage), now);
    if (entry.action === 'ATTENDANCE') this.day.set_checkattend(await this.visits.startDay(queued));
    else {
      await this.offservice.updateList('formData', list => [...list, queued]);
      if (this.user.calledfrom === 'BEATVISIT') await this.stampBeat(entry.party, getDtTmNew1(now));
    }
    this.user.showtoast('Saved Successfully.');
  }

  /** The list of the beat shows at once that the party was visited, in each beat where it stands. */
  private async stampBeat(party: string, at: string): Promise<void> {
    await this.offservice.updateList('BEATVISIT', rows =>
      rows.map(row => ({
        ...row,
        ...(row.SNO === this.user.beat_sno && { VISIT_DT: at }),
        ...(row.PARTYNM === party && { LAST_VISIT_DT: at, VISIT_CNT: 1 }),
      })),
    );
  }
}
