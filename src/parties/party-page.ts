import { Directive, ElementRef, inject } from '@angular/core';
import { GentblRow, PartyRow, SelectedParty, StationRow } from '../session/rows';
import { PartySaveRequest } from '../session/offline/entries';
import { OfflineService } from '../session/offline/offline.service';
import { PartyMaster } from '../session/party-master';
import { changedRows, isOf, placeOf, rowOfRecord } from '../session/party-row';
import { SaveKey } from '../session/save-key';
import { Session } from '../session/session.service';
import { PickedParty, pickedParty } from '../session/user/party';
import { UserService } from '../session/user/user.service';
import { agreesToLeave, MayBeLeft } from '../shared/form/leaving';
import { LeftForms } from '../shared/form/left-forms.service';
import { answerOf } from '../shared/request/answer';
import { ownParty } from '../shared/party/find-party';
import { Overlays } from '../shared/picker/overlays.service';
import {
  blankMachine,
  changeOfForm,
  clearedForm,
  defaultBranch,
  formOfParty,
  formOfRecord,
  hasDefaultBranch,
  mayChangeParty,
  PartyForm,
  selectedPartyOf,
} from '../shared/party/party-record';
import { Pickers } from '../shared/picker/pickers.service';
import { forgive } from '../shared/form/refuse';
import { UnsavedForm } from '../shared/form/unsaved-form';
import { PartyRename } from './party-rename.service';
import { askStations, statesOf, storedStations } from './stations';

/** These fields are undefined until the form is cleared for the first time, and so are left out of its record. */
const unset =
  `name party_code add1 add2 add3 add4 station state territory_s person cl_days statetin pan_no enquiry remark
e_mail phone lat long`.split(/\s+/);

export const openedForm = (): PartyForm => ({
  ...clearedForm(),
  ...Object.fromEntries(unset.map(field => [field, undefined])),
  allowed_mtr: '',
  machines: [blankMachine()],
});

/** An unsaved new party, stored while the app is in the background. Both party pages use the same entry. */
interface LeftParty {
  form: PartyForm;
  filled: object;
  hasBranch: boolean;
  /** Stored as well, since the server may have saved the party although the response got lost. */
  key: SaveKey;
}
const leftPage = 'newparty';

/**
 * The common base of the two party pages: a form that creates a party, or changes one that was picked here or passed by
 * the previous page.
 */
@Directive()
export abstract class PartyPage {
  protected readonly user = inject(UserService);
  protected readonly overlays = inject(Overlays);
  protected readonly pickers = inject(Pickers);
  protected readonly offservice = inject(OfflineService);
  protected readonly session = inject(Session);
  protected readonly master = inject(PartyMaster);
  protected readonly unsaved = inject(UnsavedForm);
  private readonly rename = inject(PartyRename);
  private readonly leftForms = inject(LeftForms);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * The page that opened this one. It is read immediately, since that page clears `user.calledfrom` when it is left.
   * Reading clears the field as well, so that no later page finds the value.
   */
  protected calledfrom = this.takeCalledfrom();
  /** "true" while the form shows a stored party. */
  protected val: '' | 'true' | 'false' = '';
  protected form = openedForm();
  /** The party types to choose from. */
  protected type: GentblRow[] = [];
  protected disable_save = false;
  /** Whether a placeholder covers the form, e.g. while the stations are loading. */
  protected skeletonscr = false;
  protected setDefaultbranch: 'Y' | 'N' = 'N';
  protected readonly key = new SaveKey();
  /**
   * Whether the user's own station was filled in. This happens once for each new party, so that it overwrites no
   * changes.
   */
  private hasBranch = false;

  constructor() {
    this.unsaved.begin(this.form);
    this.leftForms.keepHidden(() => {
      const { form, unsaved, hasBranch, key } = this;
      const left: LeftParty = { form, filled: unsaved.filled, hasBranch, key };
      return !this.isStored && this.mayBeLeft() !== true ? { page: leftPage, form: left } : undefined;
    });
  }

  /** Whether the form shows a stored party instead of a new one. */
  protected get isStored(): boolean {
    return this.val === 'true';
  }

  protected get mayChange(): boolean {
    return mayChangeParty(this.user);
  }

  /** Whether the form is read-only, since this user may not change stored parties. */
  protected get locked(): boolean {
    return this.isStored && !this.mayChange;
  }

  /** Also called before another party is loaded into the form. */
  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.form, this.disable_save);
  }
  private readonly agrees = (): Promise<boolean> => agreesToLeave(this.user, this.mayBeLeft());

  private takeCalledfrom(): string {
    const { calledfrom } = this.user;
    this.user.calledfrom = '';
    return calledfrom;
  }

  // Opening

  /**
   * Restores a new party that was unsaved when the phone closed the app. If the page was opened for a call, the party
   * must have the caller's phone number.
   */
  protected async resume(): Promise<void> {
    const { phone } = this.form;
    const isOther = ({ form }: LeftParty): boolean =>
      this.isStored || this.mayBeLeft() !== true || (!!phone && form.phone !== phone);
    // Covers the form early. It would be covered anyway while the stations load, and a user who had begun to type would
    // lose the focus.
    this.skeletonscr = true;
    const left = await this.leftForms.back<LeftParty>(leftPage, isOther).finally(() => (this.skeletonscr = false));
    if (!left) return;
    const { form, filled, hasBranch, key } = left.form;
    this.form = form;
    this.unsaved.filled = filled;
    this.hasBranch = hasBranch;
    this.key.resume(key);
  }

  protected readonly getstationstate = async (): Promise<void> => {
    const { user } = this;
    const isLive = user.live_offline !== 'OFFLINE';
    this.skeletonscr = isLive && !this.stations.length;
    const rows = await (isLive ? askStations(user, this.getstationstate) : storedStations(user));
    this.skeletonscr = false;
    if (rows?.length) this.takeStations(rows);
  };

  protected readonly askTypes = async (): Promise<void> => {
    const answer = await answerOf(this.user, this.user.p_service<{ TYPE: GentblRow[] }[]>('ctg.php'), this.askTypes);
    if (answer) this.type = answer[0]?.TYPE ?? [];
  };

  protected ctglist(): Promise<void> {
    return this.askTypes();
  }

  protected async addtype(event: Event, type: 'Station' | 'State' | 'CTG TYPE'): Promise<void> {
    const pop_state = statesOf(this.stations) as object[] as typeof this.user.pop_state;
    const shared = { pop_state, gentbl_type: type };
    const added = await this.overlays.panel<string>(`Add ${type}`, event, {}, 'my-custom-class', shared);
    if (added === 'success') await (type === 'CTG TYPE' ? this.ctglist() : this.getstationstate());
  }

  protected takeStations(rows: StationRow[]): void {
    this.user.stationlist = this.user.stationlist1 = rows;
    this.applyBranch();
  }

  protected get stations(): StationRow[] {
    return this.user.stationlist;
  }

  protected setBranchRule(rows: GentblRow[]): void {
    if (hasDefaultBranch(this.user, rows)) this.setDefaultbranch = 'Y';
    this.applyBranch();
  }

  private applyBranch(): void {
    if (this.isStored || this.hasBranch || this.setDefaultbranch !== 'Y' || !this.stations.length) return;
    this.hasBranch = true;
    this.unsaved.fill(this.form, defaultBranch(this.user, this.stations));
  }

  /** Loads the party that was picked before this page was opened, unless the user wants to add a new one. */
  protected async dash_party(): Promise<void> {
    const { varParty, calledfrom_dash, selected_party, fix_party } = this.user;
    if (['CHECKIN', 'partylist'].includes(this.calledfrom)) return;
    if (fix_party === 'Y') return this.loadOwn();
    const party = calledfrom_dash === 'DASHBOARD' ? selectedPartyOf(selected_party) : undefined;
    if (party && varParty && (party.name ?? party.party) === varParty) await this.load(party);
  }

  private readonly loadOwn = async (): Promise<void> => {
    this.skeletonscr = true;
    const row = await ownParty(this.user, this.master, this.loadOwn);
    if (row) await this.load(pickedParty(row, false));
    this.skeletonscr = false;
  };

  // The party in the form

  protected async acs_partylist(): Promise<void> {
    if (this.user.fix_party === 'Y') return this.shownoparty();
    const picked = await this.pickers.party({ mayLeave: this.agrees });
    // The picker's button for a new party leads to this page, which is already open, so the form is cleared instead.
    if (!picked && this.user.calledfrom === 'partylist') {
      this.takeCalledfrom();
      this.callpage();
    }
    if (picked && (await this.agrees())) await this.load(picked, this.user.base_location);
  }

  protected shownoparty(): void {
    this.user.showtoast('Party Selection not allowed.');
  }

  /**
   * Loads a party into the form, with any changes that still wait for their upload: they are newer than the list that
   * the party came from.
   */
  protected async load(party: SelectedParty | PickedParty, base_location = ''): Promise<void> {
    const waiting = await this.waitingForm(party);
    this.form = { ...formOfParty(party, base_location), ...waiting };
    this.val = 'true';
    this.begin();
  }

  private async waitingForm(party: SelectedParty): Promise<Partial<PartyForm>> {
    const made = await this.waiting('partyFormData', party);
    return formOfRecord({ ...made, ...(await this.waiting('partyMODData', party)) });
  }

  protected async waiting(
    queue: 'partyFormData' | 'partyMODData',
    { name: PARTY, code: CODEC }: SelectedParty,
  ): Promise<PartySaveRequest | undefined> {
    const records = (await this.user.storage.get<PartySaveRequest[]>(queue)) ?? [];
    return records.findLast(isOf({ PARTY, CODEC }));
  }

  /** The record with the user's changes. `form` has the values in the format in which they are sent. */
  protected changeOf(form: PartyForm): PartySaveRequest {
    return changeOfForm(form, this.unsaved.noteChanges(this.form), this.unsaved.filled);
  }

  /**
   * Updates the party master on the device, so that the party is up to date when it is picked again before the next
   * download.
   */
  protected async changeMaster(record: PartySaveRequest): Promise<void> {
    const party = rowOfRecord(record);
    // A new party that waits for its upload isn't in the master. A row with its name belongs to another party.
    const made = await this.waiting('partyFormData', { name: party.PARTY, code: party.CODEC });
    if (made || placeOf((await this.master.read()).rows, party) < 0) return;
    // The callback also runs on a master that is still being downloaded, which may have the party under a new name.
    // Then the change is dropped, since it isn't a complete row.
    await this.keepInMaster(held => {
      const changed = changedRows(held, [record]);
      return held.map((row, place) => changed.get(place) ?? row);
    });
  }

  /**
   * Changes the party master on the device, if it has one: a single row would pass for the whole master. If the storage
   * is full, the change is missing only until the next download, since the server or the queue has the party.
   */
  protected async keepInMaster(add: (rows: PartyRow[]) => PartyRow[]): Promise<void> {
    this.user.partiesSaved(add);
    if (!(await this.user.storage.has('PARTYLIST'))) return;
    const update = this.offservice.updateList('PARTYLIST', rows => (rows.length ? add(rows) : rows));
    await update.catch(() => undefined);
  }

  /** Clears the form for a new party. */
  protected callpage(): void {
    this.form = clearedForm();
    // The default type isn't one for projects.
    if (this.user.app_type === 'PROJECT') this.form.territory_s = '';
    this.val = 'false';
    this.hasBranch = false;
    this.begin();
    this.applyBranch();
    this.entercall('name');
  }

  /** Clears the form for a new party. For users who are tied to one party, a second tap loads that party again. */
  protected async startNew(): Promise<void> {
    if (!(await this.agrees())) return;
    if (this.user.fix_party === 'Y' && !this.isStored) await this.loadOwn();
    else this.callpage();
  }

  /** Marks the form as unchanged. The next save creates another record. */
  protected begin(): void {
    forgive();
    this.disable_save = false;
    this.unsaved.begin(this.form);
    this.key.renew();
  }

  /** Focuses a field without a delay, which could take the focus from whatever the user has opened in the meantime. */
  protected entercall(field: string): void {
    setTimeout(() => this.element.querySelector<HTMLElement>(`[name="${field}"]`)?.focus());
  }

  protected async partypassword(): Promise<void> {
    const { form } = this;
    const name = await this.rename.partypassword(form);
    if (name) this.unsaved.fill(form, { name });
  }

  protected openSheet(event: Event, user_list: object[]): void {
    void this.overlays.panel('PARTYEXCEL', event, { user_list }, 'my-custom-class');
  }
}
