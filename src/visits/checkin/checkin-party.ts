import { inject, Injectable } from '@angular/core';
import { bareNumbers } from '../../platform/phone';
import { PartySaveRequest } from '../../session/offline/entries';
import { joined } from '../../session/offline/party-changes';
import { PartyMaster } from '../../session/party-master';
import { rowOfRecord } from '../../session/party-row';
import { PartyRow } from '../../session/rows';
import { AppStorage } from '../../session/storage';
import { PickedParty } from '../../session/user/party';
import { UserService } from '../../session/user/user.service';
import { DayAction, isSameParty } from '../../shared/attendance/base-party';
import { MarkDay } from '../../shared/attendance/mark-day';
import { openParties } from '../../shared/party/current-party';
import { Coordinate } from '../../shared/party/distance';
import { bringParties, findParty, ownParty } from '../../shared/party/find-party';
import { PartyPosition } from '../../shared/party/party-position';
import { selectedPartyOf } from '../../shared/party/party-record';
import { CheckinEntry } from './checkin-entry';
import { CheckinLists } from './checkin-lists';

type EntryParty = Pick<CheckinEntry, 'party' | 'party_code' | 'party_address' | 'party_station' | 'party_territory'>;

/** Finds the party of a visit, and measures the distance to it. */
@Injectable()
export class CheckinParty {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly master = inject(PartyMaster);
  private readonly place = inject(PartyPosition);
  private readonly lists = inject(CheckinLists);
  private readonly marks = inject(MarkDay);
  private own_mtr: Coordinate;

  get allowed_mtr(): Coordinate {
    return this.lists.allowed_mtr_default || this.own_mtr;
  }

  /** Downloads the parties if the device has none, because the day can't be marked without them. */
  load = async (): Promise<void> => {
    if (!(await this.marks.hasParties()) && this.user.live_offline === 'LIVE') await bringParties(this.user, this.load);
  };

  /** Makes this the party to which the distance is measured, and returns the form's fields for it. */
  take(row: PartyRow): EntryParty {
    const { place } = this;
    this.own_mtr = row.ALLOWED_MTR;
    place.measureTo(row.LATITUDE ?? null, row.LONGITUDE ?? null);
    if (place.lat !== undefined && place.long !== undefined) place.getdirection();
    return {
      party: row.PARTY ?? '',
      party_code: row.CODEC ?? '',
      party_address: row.ADD1 ?? '',
      party_station: row.STATION ?? '',
      party_territory: row.TERRITORY ?? '',
    };
  }

  /** Forgets the distance, since the form has no party now. */
  forget(): void {
    this.place.measureTo();
    this.place.glink = '';
    this.own_mtr = undefined;
  }

  /** Takes the party that the user picked. They have just arrived there, so the position is read again. */
  pick({ party, code, add, station, type, latitude, longitude, allowed_mtr }: PickedParty): EntryParty {
    this.place.arrive();
    return this.take({
      PARTY: party,
      CODEC: code,
      ADD1: add,
      STATION: station,
      TERRITORY: type,
      LATITUDE: latitude,
      LONGITUDE: longitude,
      ALLOWED_MTR: allowed_mtr,
    });
  }

  /** Finds a party by the name that another page handed over, or that this form had before. */
  async named(name: string, known = this.handed(name)): Promise<Partial<EntryParty>> {
    const made = known?.CODEC ? undefined : await this.queued(name);
    const row = made ?? findParty((await this.master.read()).rows, name, known);
    return row ? { ...this.take(row), party: isSameParty(row.PARTY, name) ? (row.PARTY ?? '') : name } : {};
  }

  /** The party of a user who may use only one. */
  only = (again: () => unknown): Promise<PartyRow | undefined> => ownParty(this.user, this.master, again);

  /** The party's number, if the page that handed over the name knows it. Several parties may have the same name. */
  private handed(name: string): PartyRow | undefined {
    const picked = selectedPartyOf(this.user.selected_party);
    const open = openParties(this.user).find(({ PARTY }) => PARTY === name);
    const CODEC = picked?.name === name ? picked.code : open?.CODEC;
    return CODEC ? { CODEC } : undefined;
  }

  /** Finds a party that was created on this device and isn't uploaded yet, with its later corrections. */
  private async queued(name: string): Promise<PartyRow | undefined> {
    const made = (await this.storage.get<PartySaveRequest[]>('partyFormData')) ?? [];
    const changes = (await this.storage.get<PartySaveRequest[]>('partyMODData')) ?? [];
    const record = made.find(({ party }) => isSameParty(party, name));
    return record && rowOfRecord(joined([record, ...changes], { party: record.party }));
  }

  async withPhone(phone: string): Promise<EntryParty | undefined> {
    const [wanted = phone] = bareNumbers(phone);
    if (!wanted) return undefined;
    const { rows, texts } = await this.master.read();
    const isIt = ({ PHONE }: PartyRow): boolean => PHONE === phone || bareNumbers(PHONE).includes(wanted);
    const found = rows.filter((row, i) => texts[i].includes(wanted) && isIt(row));
    if (found.length > 1) this.user.showtoast(`${found.length} parties have this number. Is it the right one?`);
    return found[0] && this.take(found[0]);
  }

  /** The party at which the user's days begin. If it is missing, a substitute is created, and `made` is true. */
  async base(action: DayAction): Promise<(EntryParty & { made: boolean }) | undefined> {
    let made = false;
    const row = await this.marks.base(action, () => {
      made = true;
      return this.marks.standIn();
    });
    return row && { ...this.take(row), made };
  }
}
