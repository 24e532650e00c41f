import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { getDtTmNew } from '../platform/dates';
import { pairs } from '../platform/form';
import { changedParties } from '../session/offline/newer-here';
import { OfflineService } from '../session/offline/offline.service';
import { PartyMaster } from '../session/party-master';
import { PartyRow, StatusReply } from '../session/rows';
import { AppStorage } from '../session/storage';
import { PickedParty } from '../session/user/party';
import type { PartyListReply } from '../session/user/party-calls';
import { UserService } from '../session/user/user.service';
import { answerOf, answerToSave } from '../shared/request/answer';
import { baseParty } from '../shared/attendance/base-party';
import { findParty } from '../shared/party/find-party';
import { selectedPartyOf, startOfDayRecord } from '../shared/party/party-record';
import { worksOnOwn } from '../shared/task/own-work';
import { Pickers } from '../shared/picker/pickers.service';

type Place = Parameters<typeof startOfDayRecord>[1];

/**
 * The parties from which a form chooses. Users who register complaints get the party master. Users who work on
 * complaints or milestones get a row for each of these, loaded anew each time because they change often.
 */
@Injectable()
export class WorkParties {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly master = inject(PartyMaster);
  private readonly offservice = inject(OfflineService);
  private readonly pickers = inject(Pickers);

  /** Resolves to undefined if the server refused or couldn't be reached. */
  private loaded: Promise<readonly PartyRow[] | undefined> = Promise.resolve(undefined);

  /** Whether the user has to wait for the list: the picker would show an outdated one, or their only party is in it. */
  waiting = false;

  async load(
    again: () => unknown,
    isWaitedFor = this.user.fix_party === 'Y',
  ): Promise<readonly PartyRow[] | undefined> {
    this.loaded = this.read(again);
    this.waiting = isWaitedFor;
    const rows = await this.loaded;
    this.waiting = false;
    return rows;
  }

  /** Lets the user pick a party. Users who work on complaints or milestones see all of those at once. */
  async pick(again: () => unknown): Promise<PickedParty | undefined> {
    this.waiting = true;
    if (!(await this.loaded)) await this.load(again, true);
    this.waiting = false;
    return this.pickers.party(worksOnOwn(this.user) ? { popparty: 'Y' } : {});
  }

  private async read(again: () => unknown): Promise<readonly PartyRow[] | undefined> {
    const { rows } = worksOnOwn(this.user) ? { rows: [] } : await this.master.read();
    return rows.length ? rows : this.take(await answerOf(this.user, this.user.callpartyList(), again));
  }

  private async take(answer?: PartyListReply): Promise<readonly PartyRow[] | undefined> {
    if (!answer || Array.isArray(answer)) return undefined;
    // Store an empty list as well, because the picker reads what is stored.
    const rows = (await changedParties(this.storage))(answer.data ?? []);
    // If the storage is full, the picker uses the list in memory.
    await this.storage.set('PARTYLIST', rows).catch(() => undefined);
    return rows;
  }

  /**
   * The party at which the user's days begin. If the list doesn't contain it, it is created, unless the list is empty
   * or couldn't be loaded. Some lists can't contain it: then its name is enough.
   */
  async dayParty(
    name: string,
    place: Place,
    office: { station: string; state: string },
  ): Promise<PartyRow | undefined> {
    const rows = await this.loaded;
    const { user } = this;
    if (!rows) return undefined;
    const party = baseParty(rows, name);
    if (party) return party;
    if (worksOnOwn(user) || user.fix_party === 'Y') return { PARTY: name || ' Start of Day' };
    if (!rows.length) return undefined;
    // The party may have been renamed since the list was loaded, so load the list again.
    this.waiting = true;
    const renewed = await this.take(await answerToSave(user, user.callpartyList()));
    this.waiting = false;
    if (!renewed) return undefined;
    this.loaded = Promise.resolve(renewed);
    return baseParty(renewed, name) ?? this.click1(place, office);
  }

  private async click1(place: Place, office: { station: string; state: string }): Promise<PartyRow | undefined> {
    const { user } = this;
    const data = JSON.stringify(startOfDayRecord(user.varUsr, place, office));
    const request = user.p_service<StatusReply>('acsmaster_wbdlr.php', pairs({ data }));
    const answer = await firstValueFrom(request).catch(() => undefined);
    if (!answer) return undefined;
    if (answer.STATUS !== 'success') {
      user.showtoast(answer.MESSAGE ?? '');
      return undefined;
    }
    const text = (value: unknown): string => String(value ?? '');
    const row: PartyRow = {
      PARTY: ' Start of Day',
      STATION: office.station,
      STATE: office.state,
      LATITUDE: text(place.lat),
      LONGITUDE: text(place.long),
    };
    await this.offservice.updateList('PARTYLIST', rows => [...rows, row]).catch(() => undefined);
    this.loaded = this.loaded.then(rows => [...(rows ?? []), row]);
    user.showtoast('Start of day Party Created Successfully.');
    return row;
  }
}

/** The party that another page hands over, with its number and its complaint's number if the user picked them there. */
export function handedOver(user: UserService): { party: string; code?: string | null; complaint_no: string } {
  // A user with only one party always gets that one, whatever the page before has left here.
  const party = user.fix_party === 'Y' ? '' : user.varParty;
  const held = selectedPartyOf(user.selected_party);
  const picked = party && held?.name === party ? held : undefined;
  return { party, code: picked?.code, complaint_no: picked?.complaint_no || '' };
}

/** Finds the row of the party that was handed over. Its complaint's number counts first: a party may have several. */
export const rowOf = (
  rows: readonly PartyRow[],
  { party, code, complaint_no }: ReturnType<typeof handedOver>,
): PartyRow | undefined =>
  (complaint_no ? rows.find(({ COMPLAINT_NO }) => COMPLAINT_NO === complaint_no) : undefined) ??
  findParty(rows, party, code ? { CODEC: code } : undefined);

export const attendanceRemark = (user: string, now = Date.now()): string =>
  `Attendance marked by ${user} at ${getDtTmNew(now)}`;
