import { inject, Injectable } from '@angular/core';
import { getDtTmNew } from '../../platform/dates';
import { CheckOutEntry, VisitQueueEntry } from '../../session/offline/entries';
import { closedVisits } from '../../session/offline/newer-here';
import { OfflineService } from '../../session/offline/offline.service';
import { unmarked } from '../../session/offline/uploads';
import { inTurn } from '../../session/queues';
import { AttendanceState, OpenVisitList, OpenVisitRow } from '../../session/rows/attendance';
import { AppStorage } from '../../session/storage';
import { dayState, endedDay, isOfToday, isSameRecord, startedDay } from '../attendance/day-state';
import { MeteredDay, meteredDay } from '../attendance/meter-readings';

/** The fields that a check-out adds to a visit. The follow-up is among them only if the check-out asks for it. */
export interface CheckOutStamp {
  CHECKOUTRMK: string;
  CHECKOUTLAT: string | number;
  CHECKOUTLONG: string | number;
  COUTDEVDT: string;
  diffmtr?: number;
  FOLLOWACTION?: string;
  FOLLOWDT?: string;
  /** At the end of a day: its kilometres, and a photo in base64. */
  meter_out?: string;
  meter_difference?: number;
  img_src?: string;
}

/**
 * The open visits and the working day of an offline user, as the device knows them. All code that opens or closes them
 * on the device uses this service.
 */
@Injectable({ providedIn: 'root' })
export class OpenVisits {
  private readonly storage = inject(AppStorage);
  private readonly offservice = inject(OfflineService);

  /** Visits of this device that wait for their upload, checked out or not. */
  async queued(): Promise<VisitQueueEntry[]> {
    return (await this.storage.get<VisitQueueEntry[]>('formData')) ?? [];
  }

  /**
   * The open visits as downloaded from the server, including those checked out here since. If the answer to a visit's
   * upload was lost, the visit still waits in this device's queue, too. It counts there, so it is left out here. The
   * queue is slow to read because of its photos, so callers pass the one that they have read.
   */
  async held(queue: Promise<VisitQueueEntry[]>): Promise<OpenVisitRow[]> {
    const [list, queued] = await Promise.all([this.storage.get<OpenVisitList>('OnlineCheckOutData'), queue]);
    const waiting = new Set(queued.map(entry => String(entry.SNO_LOCAL)));
    const rows = (list?.VDATA ?? []).filter(Boolean);
    return rows.filter(row => !row.SNO_LOCAL || !waiting.has(String(row.SNO_LOCAL))).map(asHeld);
  }

  /** The working day, or undefined if the device was never synchronised and nothing was recorded. */
  async day(): Promise<AttendanceState | undefined> {
    const queued = this.queued();
    const [queue, open, stored] = await Promise.all([
      queued,
      this.held(queued),
      this.storage.get<AttendanceState>('ATTENDANCE'),
    ]);
    return dayState({ queue, open, stored });
  }

  /** The working days that the device knows, with their meter readings if there are any. */
  async meteredDays(): Promise<MeteredDay[]> {
    const queued = this.queued();
    const records = await Promise.all([
      queued,
      this.held(queued),
      this.storage.get<CheckOutEntry[]>('CheckOutData'),
      this.storage.get<AttendanceState>('ATTENDANCE').then(state => [state?.data]),
    ]);
    const days = records.flatMap((list): (object | null | undefined)[] => list ?? []);
    return days.flatMap(day =>
      day && 'FOLLOWACTION' in day && day.FOLLOWACTION === 'ATTENDANCE' ? [meteredDay(day)] : [],
    );
  }

  /**
   * Queues the start of a day. Its entry names the days that were ended here, because their ends are uploaded after it,
   * and the server would still take them to be running.
   */
  async startDay(visit: VisitQueueEntry): Promise<AttendanceState> {
    const ends = (await this.storage.get<CheckOutEntry[]>('CheckOutData')) ?? [];
    const entry = { ...visit, ENDED: ends.flatMap(({ SNO }) => SNO ?? []) };
    await this.offservice.updateList('formData', list => [...list, entry]);
    return this.keep(startedDay(entry));
  }

  /**
   * Ends the day that began with `record`. If that is an earlier day, which the user had forgotten to end, the current
   * one stays as it is.
   */
  async endDay(record: CheckOutEntry, stamp: CheckOutStamp): Promise<AttendanceState | undefined> {
    const closed = await this.close(record, { ...stamp, FOLLOWACTION: 'ATTENDANCE' });
    return isOfToday(record) ? this.keep(endedDay(closed)) : this.day();
  }

  /**
   * Checks out a visit so that the server learns of it. A visit recorded on this device gets the check-out in its own
   * queue entry, which is uploaded again if necessary. All check-outs are also listed in the queue of check-outs, but
   * only those of visits that the server already has are uploaded from there.
   */
  async close(record: CheckOutEntry, stamp: CheckOutStamp): Promise<CheckOutEntry> {
    // A queued visit has a single field for both distances, so that of the check-in is moved to its own.
    const own = record.SNO ? stamp : { ...stamp, diffmtr_in: record['diffmtr'] };
    // Without the marks of an earlier upload, the visit is sent again with its check-out.
    const closed = { ...unmarked(record.SNO ? asHeld(record) : record), ...own };
    const replace = <Entry extends CheckOutEntry>(list: Entry[]): Entry[] =>
      list.map(entry => (isSameRecord(record, entry) ? { ...unmarked(entry), ...own } : entry));
    if (!record.SNO) {
      await this.offservice.updateList('formData', list =>
        list.some(entry => isSameRecord(record, entry)) ? replace(list) : [...list, closed],
      );
    }
    await this.offservice.updateList('CheckOutData', list =>
      list.some(entry => isSameRecord(record, entry)) ? list : [...list, closed],
    );
    if (record.SNO) await this.stampHeld();
    return closed;
  }

  /** Marks the visits in the downloaded list that are checked out in the queue. */
  private stampHeld(): Promise<void> {
    return inTurn(async () => {
      const list = await this.storage.get<OpenVisitList>('OnlineCheckOutData');
      if (list?.VDATA) await this.storage.set('OnlineCheckOutData', (await closedVisits(this.storage))(list));
    });
  }

  private async keep(state: AttendanceState): Promise<AttendanceState> {
    await inTurn(() => this.storage.set('ATTENDANCE', state));
    return state;
  }
}

/**
 * Removes the local number of a visit that the server already has. With both numbers, its check-out would never be
 * sent.
 */
function asHeld<Row extends { SNO_LOCAL?: unknown }>(row: Row): Row {
  const held = { ...row };
  delete held.SNO_LOCAL;
  return held;
}

/** The fields of a check-out at this moment. */
export const checkOutStamp = (
  remark: string,
  { lat = '', long = '', distancem }: { lat?: string | number; long?: string | number; distancem?: number },
  now = new Date(),
): CheckOutStamp => ({
  CHECKOUTRMK: remark,
  CHECKOUTLAT: lat,
  CHECKOUTLONG: long,
  COUTDEVDT: getDtTmNew(now),
  diffmtr: distancem,
});
