import { inject, Injectable } from '@angular/core';
import { getDtTmNew1 } from '../../platform/dates';
import { newLocalNumber } from '../../session/local-number';
import { OfflineService } from '../../session/offline/offline.service';
import { SaveKey } from '../../session/save-key';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../../shared/request/answer';
import { DayAction } from '../../shared/attendance/base-party';
import { MarkDay } from '../../shared/attendance/mark-day';
import { WorkingDay } from '../../shared/attendance/working-day';
import { PartyPosition } from '../../shared/party/party-position';
import { renumbered } from '../../shared/payment/payment';
import { base64Of, storePhoto, storesPhotos } from '../../shared/photo/photo-store';
import { checkInNews, tellOfVisit } from '../../shared/visit/visit-news';
import { markedRemark, queuedVisit, Visit, visitRequest } from '../../shared/visit/visit-record';
import { sync_attendance } from '../attendance-copy';
import { CheckinEntry } from './checkin-entry';
import { CheckinLists } from './checkin-lists';
import { CheckinParty } from './checkin-party';

/** "UPLOADED" if a photo was uploaded after the record, "SAVED" if none had to be, undefined if nothing was saved. */
export type Saved = 'SAVED' | 'UPLOADED' | undefined;

/** Saves a check-in that has passed its checks, on the server or in the queue of this device. */
@Injectable()
export class CheckinSaving {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly offservice = inject(OfflineService);
  private readonly day = inject(WorkingDay);
  private readonly marks = inject(MarkDay);
  private readonly lists = inject(CheckinLists);
  private readonly party = inject(CheckinParty);
  private readonly place = inject(PartyPosition);
  /** The save key of visits. Attendance and leaves have their own in `MarkDay`. */
  readonly key = new SaveKey();

  save_message = '';

  private photoOf({ webcamImage }: CheckinEntry): string {
    const img = webcamImage && base64Of(webcamImage);
    this.save_message = img ? 'Saving and Uploading Image...' : 'Please wait...';
    return img;
  }

  private async visitOf({ remark, ...values }: CheckinEntry, followdt: string, img: string): Promise<Visit> {
    const { lat, long, distancem } = this.place;
    const platform = await this.storage.get<string>('platform_type');
    return { ...values, followdt, img, lat, long, distancem, remark: markedRemark(this.user, remark, platform) };
  }

  private async storePhoto(sno: string | undefined, img: string): Promise<Saved> {
    if (!img || !storesPhotos(this.user)) return 'SAVED';
    this.save_message = 'Uploading Image..';
    await storePhoto(this.user, { sno, kind: 'checkin' }, img);
    return 'UPLOADED';
  }

  /** Saves the start of a day, or a leave. */
  async mark(entry: CheckinEntry, again: () => unknown): Promise<Saved> {
    const { action, party, calltype, leave_from: from, leave_to: to } = entry;
    const { camera_cloud_yn, live_offline, nomachine } = this.user;
    const img = this.photoOf(entry);
    const own = { ...entry, img: camera_cloud_yn === 'Y' && live_offline === 'LIVE' ? '' : img };
    // Read this before the save, which sets it to the time of the new start.
    const { attendancedatetime: atddt } = this.day;
    const marked = await this.marks.save({
      action: action as DayAction,
      party: { PARTY: party, ALLOWED_MTR: String(this.party.allowed_mtr || 0) },
      leave: { from, to },
      writer: 'CHECKIN',
      own,
      again,
    });
    if (!marked || marked === 'QUEUED') return marked && 'SAVED';
    if (action === 'ATTENDANCE' && nomachine === 'Y') {
      const { lat, long } = this.place;
      sync_attendance(this.user, { dt: marked.DT, atdtyp: 'IN', atddt, party, calltype, lat, long });
    }
    return this.storePhoto(marked.sno, img);
  }

  async post(entry: CheckinEntry, followdt: string, again: () => unknown): Promise<Saved> {
    const { user } = this;
    const img = this.photoOf(entry);
    const visit = await this.visitOf(entry, followdt, user.camera_cloud_yn === 'Y' ? '' : img);
    const key = this.key.pairFor(entry.party);
    const request = user.saveVisit(visitRequest(user, visit, 'CHECKIN') + key, entry.action);
    const answer = await answerToSave(user, request, again);
    if (!answer) return undefined;
    user.showtoast(answer.message ?? '');
    if (answer.status !== 'Success') {
      if (entry.rect_no) await this.lists.getReceipts();
      Object.assign(entry, renumbered(entry, this.lists.user_receipt_no));
      return undefined;
    }
    const place = { ...this.place, allowed_mtr: this.party.allowed_mtr || 0 };
    tellOfVisit(user, this.lists.telegram_usr, checkInNews(entry), place);
    const saved = await this.storePhoto(answer.sno, img);
    // Renew the key only now: if the phone closes the app during the upload, the restored form is still the same visit.
    this.key.renew();
    return saved;
  }

  /** Keeps the visit on the device until its user uploads it. */
  async queue(entry: CheckinEntry, followdt: string): Promise<void> {
    const now = new Date();
    const visit = await this.visitOf(entry, followdt, this.photoOf(entry));
    const queued = queuedVisit(this.user, visit, await newLocalNumber(this.storage), now);
    await this.offservice.updateList('formData', list => [...list, queued]);
    if (this.user.calledfrom === 'BEATVISIT') await this.stampBeat(entry.party, getDtTmNew1(now));
    this.user.showtoast('Saved Successfully.');
  }

  /** Marks the party as visited in the stored beat list, in every beat that contains it. */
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
