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

/** Until the first clear a form knows nothing of these, and its record leaves them out. */
const unset =
  `name party_code add1 add2 add3 add4 station state territory_s person cl_days statetin pan_no enquiry remark
e_mail phone lat long`.split(/\s+/);

export const openedForm = (): PartyForm => ({
  ...clearedForm(),
  ...Object.fromEntries(unset.map(field => [field, undefined])),
  allowed_mtr: '',
  machines: [blankMachine()],
});

/** A new party that waits while nobody sees it, under one name for both pages. */
interface LeftParty {
  form: PartyForm;
  filled: object;
  hasBranch: boolean;
  /** An earlier attempt to save may have lost its answer. */
  key: SaveKey;
}
const leftPage = 'newparty';

/**
 * What the two party pages have in common: a form that makes a new party, or changes the one that was picked or handed
 * over.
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

  /** Who opened the page. The opener empties the shared field when it is left, and nobody else may find it there. */
  protected calledfrom = this.takeCalledfrom();
  /** "true" while a party is changed. */
  protected val: '' | 'true' | 'false' = '';
  protected form = openedForm();
  /** The party types to choose from. */
  protected type: GentblRow[] = [];
  protected disable_save = false;
  /** The stations are on their way. */
  protected skeletonscr = false;
  protected setDefaultbranch: 'Y' | 'N' = 'N';
  protected readonly key = new SaveKey();
  /** The user's own station is set once for each new party: who has changed it since, means it. */
  private hasBranch = false;

  constructor() {
    this.unsaved.begin(this.form);
    this.leftForms.keepHidden(() => {
      const { form, unsaved, hasBranch, key } = this;
      const left: LeftParty = { form, filled: unsaved.filled, hasBranch, key };
      return !this.isStored && this.mayBeLeft() !== true ? { page: leftPage, form: left } : undefined;
    });
  }

  /** A stored party is in the form, and not a new one. */
  protected get isStored(): boolean {
    return this.val === 'true';
  }

  protected get mayChange(): boolean {
    return mayChangeParty(this.user);
  }

  /** Who may not change parties can only read them. */
  protected get locked(): boolean {
    return this.isStored && !this.mayChange;
  }

  /** Also asked before another party takes the form. */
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

  /** The phone may have closed the app over a new party. One that is opened for a call has its phone by now. */
  protected async resume(): Promise<void> {
    const { phone } = this.form;
    const isOther = ({ form }: LeftParty): boolean =>
      this.isStored || this.mayBeLeft() !== true || (!!phone && form.phone !== phone);
    // The stations hide the form once more, and with it whatever field somebody has begun to type in.
    this.skeletonscr = true;
    const left = await this.leftForms.back<LeftParty>(leftPage, isOther).finally(() => (this.skeletonscr = false));
    if (!left) return;
    const { form, filled, hasBranch, key } = left.form;
    this.form = form;
    this.unsaved.filled = filled;
    this.hasBranch = hasBranch;
    this.key.resume(key);
  }

  /** Stays the same function, so that Retry asks once however often it failed. */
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

  /** The party that was picked before this page was opened. Whoever comes to add one wants an empty form. */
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
    // The picker's button for a new party leads to the page that is open already.
    if (!picked && this.user.calledfrom === 'partylist') {
      this.takeCalledfrom();
      this.callpage();
    }
    if (picked && (await this.agrees())) await this.load(picked, this.user.base_location);
  }

  protected shownoparty(): void {
    this.user.showtoast('Party Selection not allowed.');
  }

  /** A change that still waits for its upload is newer than whatever list the party came from. */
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

  /** What the user has changed of the party, with `form` as it is sent. */
  protected changeOf(form: PartyForm): PartySaveRequest {
    return changeOfForm(form, this.unsaved.noteChanges(this.form), this.unsaved.filled);
  }

  /** Whoever picks the party next must begin with what was saved here: a new master may be long in coming. */
  protected async changeMaster(record: PartySaveRequest): Promise<void> {
    const party = rowOfRecord(record);
    // One that still waits for its upload is in no master: there, only another one can have its name.
    const made = await this.waiting('partyFormData', { name: party.PARTY, code: party.CODEC });
    if (made || placeOf((await this.master.read()).rows, party) < 0) return;
    // The office may rename it before a master comes that is on its way: what was changed is no party by itself.
    await this.keepInMaster(held => {
      const changed = changedRows(held, [record]);
      return held.map((row, place) => changed.get(place) ?? row);
    });
  }

  /**
   * Only a device that holds the party master adds to it: one row alone would pass for all of it. The party is saved by
   * now: a full device lacks it only until the parties come anew.
   */
  protected async keepInMaster(add: (rows: PartyRow[]) => PartyRow[]): Promise<void> {
    this.user.partiesSaved(add);
    if (!(await this.user.storage.has('PARTYLIST'))) return;
    const update = this.offservice.updateList('PARTYLIST', rows => (rows.length ? add(rows) : rows));
    await update.catch(() => undefined);
  }

  /** An empty form for a new party. */
  protected callpage(): void {
    this.form = clearedForm();
    // The usual type is none of a project.
    if (this.user.app_type === 'PROJECT') this.form.territory_s = '';
    this.val = 'false';
    this.hasBranch = false;
    this.begin();
    this.applyBranch();
    this.entercall('name');
  }

  /** Who works with one party gets it back by a second tap. */
  protected async startNew(): Promise<void> {
    if (!(await this.agrees())) return;
    if (this.user.fix_party === 'Y' && !this.isStored) await this.loadOwn();
    else this.callpage();
  }

  /** Nothing in the form waits for a save, and what it saves next is another record. */
  protected begin(): void {
    forgive();
    this.disable_save = false;
    this.unsaved.begin(this.form);
    this.key.renew();
  }

  /** At once: any later it would take the focus from whatever the user has opened meanwhile. */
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
