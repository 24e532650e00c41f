import { inject, Injectable } from '@angular/core';
import { isHashed } from '../platform/hashed';
import { passwordField } from '../platform/prompts';
import { settings } from '../platform/settings';
import { StoredLists } from '../session/offline/entries';
import { OfflineService } from '../session/offline/offline.service';
import { PartyMaster } from '../session/party-master';
import { isSameText, tidyName } from '../session/party-row';
import { AppStorage, queueKeys } from '../session/storage';
import { UserService } from '../session/user/user.service';
import { Overlays } from '../shared/picker/overlays.service';
import { PartyForm, selectedPartyOf } from '../shared/party/party-record';
import { withWaiting } from '../shared/partylist/party-picker/queued-party';

const nameKeys = ['party', 'PARTY', 'PARTYNM'];

/** Replaces the party's name in a stored record. Bills also contain it in the rows of their `data`. */
export function renamed<T extends object>(record: T, old: string, name: string): T {
  const changed = Object.entries(record).flatMap(([key, value]: [string, unknown]) => {
    if (nameKeys.includes(key) && value === old) return [[key, name]];
    if (key !== 'data' || !Array.isArray(value)) return [];
    return [[key, value.map((inner: object) => renamed(inner, old, name))]];
  });
  return changed.length ? { ...record, ...Object.fromEntries(changed) } : record;
}

/** Renames a party on the server and in everything that is stored on this device. */
@Injectable({ providedIn: 'root' })
export class PartyRename {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly storage = inject(AppStorage);
  private readonly offservice = inject(OfflineService);
  private readonly parties = inject(PartyMaster);

  /** Asks for the password and the new name, and returns that name after the server has accepted it. */
  async partypassword({ name, party_code, party_ccode }: PartyForm): Promise<string | undefined> {
    if (!(await isHashed(await this.askPassword(), settings.rename_password_sha256))) return undefined;
    const old = String(name ?? '');
    const answer = await this.overlays.panel<{ status: string; party: string }>(
      'Change Party Name',
      undefined,
      {},
      'my-custom-class',
      { old_party: old, r_party_code: party_ccode ?? '', gentbl_type: 'CHANGE PARTY' },
    );
    if (answer?.status !== 'success') return undefined;
    const renamed = tidyName(answer.party);
    await this.renameStored(old, renamed, party_code);
    return renamed;
  }

  private async askPassword(): Promise<string> {
    const alert = await this.user.alertCtrl.create({
      header: 'Please Enter Password to change Party name',
      inputs: [{ ...passwordField, name: 'pwd', placeholder: 'Enter Password' }],
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Okay', role: 'ok' },
      ],
      backdropDismiss: false,
    });
    await alert.present();
    const { role, data } = await alert.onDidDismiss<{ values: { pwd: string } }>();
    return role === 'ok' ? (data?.values.pwd ?? '') : '';
  }

  /**
   * Renames the party in everything that is stored on the device: with its old name, the server wouldn't find the party
   * of a queued record. If another party has that name, too, only records with this party's number are changed.
   */
  private async renameStored(old: string, name: string, code: PartyForm['party_code']): Promise<void> {
    const { user } = this;
    const { rows } = await withWaiting(await this.parties.read(), this.storage);
    const isShared = rows.some(({ PARTY, CODEC }) => isSameText(PARTY, old) && !isSameText(CODEC, code));
    const isIt = (record: { [column: string]: unknown }): boolean =>
      !isShared || isSameText(record['partycode'] ?? record['CODEC'] ?? record['code'], code);
    const held = selectedPartyOf(user.selected_party);
    if (held?.name === old && isIt({ ...held })) held.name = held.party = name;
    if (user.varParty === old) user.varParty = name;
    if (!isShared && user.base_location === old) user.base_location = name;
    for (const key of [...queueKeys, 'PARTYLIST', 'BEATVISIT'] satisfies (keyof StoredLists)[]) {
      if (!(await this.storage.has(key))) continue;
      await this.offservice.updateList(
        key,
        list => list.map(record => (isIt(record) ? renamed(record, old, name) : record)) as typeof list,
      );
    }
  }
}
