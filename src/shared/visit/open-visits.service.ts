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

/** What a check-out writes into a visit. The follow-up goes only where the company lets it change. */
export interface CheckOutStamp {
  CHECKOUTRMK: string;
  CHECKOUTLAT: string | number;
  CHECKOUTLONG: string | number;
  COUTDEVDT: string;
  diffmtr?: number;
  FOLLOWACTION?: string;
  FOLLOWDT?: string;
  /** What the end of a day proves: its kilometres, and a photo in base64. */
  meter_out?: string;
  meter_difference?: number;
  img_src?: string;
}

/** The visits and the working day that a device without a network knows, and the one way to open and close them there. */
@Injectable({ providedIn: 'root' })
export class OpenVisits {
  private readonly storage = inject(AppStorage);
  private readonly offservice = inject(OfflineService);

  /** Visits of this device that wait for their upload, checked out or not. */
  async queued(): Promise<VisitQueueEntry[]> {
    return (await this.storage.get<VisitQueueEntry[]>('formData')) ?? [];
  }

  /**
   * The service's open visits as they were downloaded, those closed here since included. One whose upload was never
   * answered still waits in the queue, and counts there. Its photos take long to read: who has the queue hands it over.
   */
  async held(queue: Promise<VisitQueueEntry[]>): Promise<OpenVisitRow[]> {
    const [list, queued] = await Promise.all([this.storage.get<OpenVisitList>('OnlineCheckOutData'), queue]);
    const waiting = new Set(queued.map(entry => String(entry.SNO_LOCAL)));
    const rows = (list?.VDATA ?? []).filter(Boolean);
    return rows.filter(row => !row.SNO_LOCAL || !waiting.has(String(row.SNO_LOCAL))).map(asHeld);
  }

  /** The working day, or nothing where the device was never synchronised and nothing recorded. */
  async day(): Promise<AttendanceState | undefined> {
    const queued = this.queued();
    const [queue, open, stored] = await Promise.all([
      queued,
      this.held(queued),
      this.storage.get<AttendanceState>('ATTENDANCE'),
    ]);
    return dayState({ queue, open, stored });
  }

  /** The days of which the device knows how far they went by the meter. */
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
   * Queues the start of a day. It names the days that were ended here: their ends go up after it, and until then the
   * service takes them to be running.
   */
  async startDay(visit: VisitQueueEntry): Promise<AttendanceState> {
    const ends = (await this.storage.get<CheckOutEntry[]>('CheckOutData')) ?? [];
    const entry = { ...visit, ENDED: ends.flatMap(({ SNO }) => SNO ?? []) };
    await this.offservice.updateList('formData', list => [...list, entry]);
    return this.keep(startedDay(entry));
  }

  /** Ends the day whose start is given. One that was forgotten leaves the present day as it is. */
  async endDay(record: CheckOutEntry, stamp: CheckOutStamp): Promise<AttendanceState | undefined> {
    const closed = await this.close(record, { ...stamp, FOLLOWACTION: 'ATTENDANCE' });
    return isOfToday(record) ? this.keep(endedDay(closed)) : this.day();
  }

  /**
   * Checks a visit out, so that the service hears of it: one that waits carries its check-out itself, also when it was
   * uploaded meanwhile; one that the service holds gets an entry in the queue of check-outs.
   */
  async close(record: CheckOutEntry, stamp: CheckOutStamp): Promise<CheckOutEntry> {
    // A visit that waits has one field for both distances, and the one of the check-in must not be lost.
    const own = record.SNO ? stamp : { ...stamp, diffmtr_in: record['diffmtr'] };
    // One that was uploaded goes out again, with its check-out.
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

  /** The service's list shows the check-outs that wait here. */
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

/** A visit that the service holds is known by its own number alone: with both, its check-out would never be sent. */
function asHeld<Row extends { SNO_LOCAL?: unknown }>(row: Row): Row {
  const held = { ...row };
  delete held.SNO_LOCAL;
  return held;
}

/** The stamp of a check-out made now. */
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
