import { inject, Injectable } from '@angular/core';
import { getFormatDt } from '../../platform/dates';
import { filled, stamp } from '../../platform/form';
import { GentblRow } from '../../session/rows';
import { CheckOutReply } from '../../session/rows/attendance';
import { SaveKey } from '../../session/save-key';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { refusalOf } from '../../shared/attendance/day-end';
import { CheckOutStamp, checkOutStamp, OpenVisits } from '../../shared/visit/open-visits.service';
import { PartyPosition } from '../../shared/party/party-position';
import { Visibility } from '../../shared/visit/visibility';
import { checkOutNews, dayOutNews, tellOfVisit } from '../../shared/visit/visit-news';
import { markedRemark } from '../../shared/visit/visit-record';
import { sync_attendance } from '../attendance-copy';
import { base64Of, storePhoto, storesPhotos } from '../../shared/photo/photo-store';
import { CheckoutEntry, checkoutFields, CheckoutValues, diff_meter } from './checkout-entry';

/** What is sent with a check-out besides its entry. */
export interface CheckoutContext {
  visible: Visibility;
  withFigures: boolean;
  visited_parties: number | string;
}

/** Saves a check-out, on the server or in the queue of this device. */
@Injectable()
export class CheckoutSaving {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly visits = inject(OpenVisits);
  private readonly place = inject(PartyPosition);
  readonly key = new SaveKey();
  private day_chats: GentblRow[] = [];
  private visit_chats: GentblRow[] = [];

  save_message = '';

  loadRecipients = async (): Promise<void> => {
    if (this.user.live_offline !== 'LIVE') return;
    const answer = await answerOf(this.user, this.user.gettelegram('TELEGRAM CHATID'), this.loadRecipients);
    this.day_chats = answer?.['TELEGRAM CHATID'] ?? [];
    this.visit_chats = answer?.['TELEGRAM_USR'] ?? [];
  };

  private async remarkOf({ rmk, rmk2 }: CheckoutEntry): Promise<string> {
    return markedRemark(this.user, `${rmk2} ${rmk}`.trim(), await this.storage.get('platform_type'));
  }

  /** "UPLOADED" if a photo was uploaded after the record, "REFUSED" by the server, undefined without a response. */
  async post(
    entry: CheckoutEntry,
    { visible, withFigures, visited_parties }: CheckoutContext,
    again: () => unknown,
  ): Promise<'SAVED' | 'UPLOADED' | 'REFUSED' | undefined> {
    const { user, place } = this;
    const isDay = entry.action === 'ATTENDANCE';
    const img = isDay && entry.webcamImage ? base64Of(entry.webcamImage) : '';
    this.save_message = img ? 'Saving and Uploading Image...' : 'Please wait...';
    const { lat, long, distancem } = place;
    const values: CheckoutValues = {
      entry,
      visited_parties,
      lat,
      long,
      distancem,
      img,
      remark: await this.remarkOf(entry),
      followdt: visible.vis_followaction === 'N' ? getFormatDt(entry.followdt) : entry.followdt,
      vis_followaction: visible.vis_followaction,
      vis_followdt: visible.vis_followdt,
      endday_fields: withFigures ? 'Y' : 'N',
    };
    const body =
      user.getvarParam() + filled(checkoutFields(user, values)) + stamp() + this.key.pairFor(entry.visit?.SNO);
    const request = user.servicecall<CheckOutReply>(body, `${user.varUrl}checkout.php`);
    const answer = await answerToSave(user, request, again);
    if (!answer) return undefined;
    if (answer.status !== 'Success' && answer.alert) {
      await user.showAlert('', refusalOf(user, answer));
      return 'REFUSED';
    }
    user.showtoast(answer.message ?? '');
    if (answer.status !== 'Success') return 'REFUSED';

    const party = entry.visit?.PARTY ?? '';
    if (isDay && user.nomachine === 'Y') {
      const atddt = entry.visit?.FOLLOWDT ?? '';
      sync_attendance(user, { dt: answer.DT, atdtyp: 'OUT', atddt, party, lat, long });
    }
    this.tell(entry, party);
    const uploads = !!img && storesPhotos(user);
    if (uploads) {
      this.save_message = 'Uploading Image..';
      await storePhoto(user, { sno: answer.sno, kind: 'checkin', out: 'Y' }, img);
    }
    // Renew the key only now: if the phone closes the app during the upload, the restored form is still the same visit.
    this.key.renew();
    return uploads ? 'UPLOADED' : 'SAVED';
  }

  private tell({ visit, rmk }: CheckoutEntry, party: string): void {
    const { user } = this;
    const place = { ...this.place, allowed_mtr: visit?.ALLOWED_MTR || 0 };
    if (visit?.FOLLOWACTION === 'ATTENDANCE') tellOfVisit(user, this.day_chats, dayOutNews(party), place);
    else
      tellOfVisit(user, this.visit_chats, checkOutNews({ party, party_station: visit?.STATION, remark: rmk }), place);
  }

  /** Keeps the check-out on the device until its user uploads it. */
  async queue(entry: CheckoutEntry, { vis_followaction, vis_followdt }: Visibility): Promise<void> {
    const { visit, action, followdt, webcamImage, out_meter_reading } = entry;
    if (!visit) return;
    const isDay = action === 'ATTENDANCE';
    const own: CheckOutStamp = {
      ...checkOutStamp(await this.remarkOf(entry), this.place),
      ...(vis_followaction === 'N' && action && { FOLLOWACTION: action }),
      ...(vis_followdt === 'N' && followdt && { FOLLOWDT: followdt }),
      ...(isDay && out_meter_reading && { meter_out: out_meter_reading, meter_difference: diff_meter(entry) }),
      ...(isDay && webcamImage && { img_src: base64Of(webcamImage) }),
    };
    if (visit.FOLLOWACTION === 'ATTENDANCE') await this.visits.endDay(visit, own);
    else await this.visits.close(visit, own);
    this.user.showtoast('Store Visits in Storage here..- Save pending');
    this.user.showtoast('Saved Successfully.');
  }
}
