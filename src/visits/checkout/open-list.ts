import { inject, Injectable } from '@angular/core';
import { getFormatDt } from '../../platform/dates';
import { filled, stamp } from '../../platform/form';
import { changedParties } from '../../session/offline/newer-here';
import { PartyMaster } from '../../session/party-master';
import { OpenVisitList } from '../../session/rows/attendance';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/request/answer';
import { endRefusal, meteredDay } from '../../shared/attendance/meter-readings';
import { Refusal } from '../../shared/form/refuse';
import { partyOfVisit } from '../../shared/party/find-party';
import { OpenVisits } from '../../shared/visit/open-visits.service';
import { CheckoutEntry, OpenVisit } from './checkout-entry';

/** The user's visits without a check-out: from the server, or for offline users from the device. */
@Injectable()
export class OpenList {
  private readonly user = inject(UserService);
  private readonly visits = inject(OpenVisits);
  private readonly parties = inject(PartyMaster);

  rows: OpenVisit[] = [];
  partyloading = false;
  /** Whether the list couldn't be loaded. */
  failed = false;

  /** Returns whether the list was loaded. */
  async load(again: () => void): Promise<boolean> {
    const live = this.user.live_offline === 'LIVE';
    this.partyloading = live;
    this.failed = false;
    const rows = live ? await this.ask(again) : await this.fromDevice();
    this.partyloading = false;
    this.failed = !rows;
    if (!rows) return false;
    this.rows = rows;
    return true;
  }

  private async ask(again: () => unknown): Promise<OpenVisit[] | undefined> {
    const { varUsr: LLUSR, varComp: COMPNM } = this.user;
    const text = filled({ LLUSR, COMPNM, typ: 'CHECKOUT' }) + stamp();
    const answer = await answerOf(this.user, this.user.GetCheckOutList<OpenVisitList>(text), again);
    return answer && ((answer.VDATA ?? []) as OpenVisit[]);
  }

  /** Why the last meter reading of a day is refused, as far as the device can tell. Online the server checks it. */
  async meterRefusal({ visit, action, out_meter_reading }: CheckoutEntry): Promise<Refusal | undefined> {
    if (this.user.live_offline === 'LIVE' || !visit || action !== 'ATTENDANCE') return undefined;
    const day = { ...meteredDay(visit), last: Number(out_meter_reading) };
    const reason = endRefusal(day, await this.visits.meteredDays());
    return reason ? ['out_meter_reading', reason] : undefined;
  }

  /** The open visits that the device knows. Queued ones get their party's address and position from the party list. */
  private async fromDevice(): Promise<OpenVisit[]> {
    const queue = this.visits.queued();
    const [queued, held] = await Promise.all([queue, this.visits.held(queue)]);
    // A leave needs no check-out.
    const open = [...(queued as OpenVisit[]), ...(held as OpenVisit[])].filter(
      row => row && !row.COUTDEVDT && row.FOLLOWACTION !== 'ON LEAVE',
    );
    if (!open.length) return [];
    const { rows } = await this.parties.read();
    const changed = await changedParties(this.user.storage);
    return open.map(row => {
      const party = partyOfVisit(rows, row);
      if (row.PARTY_LAT !== undefined) {
        // The party's position may have been changed on this device, which the server doesn't know yet.
        const [{ LATITUDE = row.PARTY_LAT, LONGITUDE = row.PARTY_LONG }] = changed([
          { PARTY: row.PARTY, CODEC: party?.CODEC },
        ]);
        return { ...row, PARTY_LAT: LATITUDE, PARTY_LONG: LONGITUDE };
      }
      const { LATITUDE = null, LONGITUDE = null, ALLOWED_MTR, ADD1, STATION } = party ?? {};
      const INITIAL_METER = String(row['meter_reading'] ?? '');
      const DT = String(row['dttm'] ?? row.DT ?? getFormatDt(Date.now()));
      return { ...row, DT, INITIAL_METER, PARTY_LAT: LATITUDE, PARTY_LONG: LONGITUDE, ALLOWED_MTR, ADD1, STATION };
    });
  }
}
