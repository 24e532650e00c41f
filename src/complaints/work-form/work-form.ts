import { Directive, inject, viewChild } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { getDtTmNew } from '../../platform/dates';
import { onNewDay, today } from '../../platform/today';
import { PartyRow } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { PickedParty, pickedParty } from '../../session/user/party';
import { UserService } from '../../session/user/user.service';
import { MayBeLeft } from '../../shared/form/leaving';
import { baseName, isOfDay } from '../../shared/attendance/base-party';
import { Coordinate, distanceText } from '../../shared/party/distance';
import { PartyPosition } from '../../shared/party/party-position';
import { PhotoTrip } from '../../shared/photo/photo-trip.service';
import { Pickers } from '../../shared/picker/pickers.service';
import { forgive } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { ComplaintDetails } from '../detail-fields/complaint-details';
import { HeldDetails, heldDetails, restoreDetails, takeValues } from '../detail-fields/detail-fields';
import { DetailFieldsComponent } from '../detail-fields/detail-fields.component';
import { attendanceRemark, handedOver, rowOf, WorkParties } from '../work-parties';
import type { WorkLists } from './work-lists';

/** What both forms hold. */
export interface WorkEntry {
  party: string;
  party_lat?: Coordinate;
  party_long?: Coordinate;
  allowed_mtr?: Coordinate;
  party_remark: string;
  allocate_to: string;
  remark: string;
  followdt: string;
  action: string;
  /** The photo as a data address. */
  webcamImage: string;
  /** The form marks the working day, at a party that the company has laid down. */
  alldisable: boolean;
}

/** What waits while the camera is open. An earlier attempt to save may have lost its answer. */
interface LeftForm<Entry> {
  entry: Entry;
  filled: object;
  details: HeldDetails;
  key: SaveKey;
}

const nobody = { party: '', complaint_no: '' };

/** The form for a complaint or a project's milestones: its party, its follow-up, its photo, and how it comes and goes. */
@Directive()
export abstract class WorkForm<Entry extends WorkEntry> implements ViewWillEnter, ViewWillLeave {
  protected readonly user = inject(UserService);
  protected readonly place = inject(PartyPosition);
  protected readonly parties = inject(WorkParties);
  protected readonly details = inject(ComplaintDetails);
  protected readonly pickers = inject(Pickers);
  private readonly trip = inject(PhotoTrip);
  protected readonly unsaved = inject(UnsavedForm);
  private readonly questions = viewChild(DetailFieldsComponent);

  /** The page's own address. */
  protected abstract readonly page: string;
  protected abstract readonly lists: WorkLists;
  protected abstract entry: Entry;
  protected abstract emptyEntry(): Entry;
  /** What a picked party brings into the form. */
  protected abstract taken(picked: PickedParty): Partial<Entry>;
  /** The party at which the working day is marked; without one the form is free again. */
  protected abstract dayEntry(row?: PartyRow): Partial<Entry>;
  /** Where the party stands that is made for the working day. */
  protected readonly office: { station: string; state: string } = { station: '', state: '' };

  protected curdt = getDtTmNew(Date.now());
  protected segment: 'basic' | 'detail' = 'basic';
  protected disable_save = false;
  protected readonly key = new SaveKey();
  /** Changes whenever the page is entered or left: what was asked before must not fill the form then. */
  protected stay = 0;
  private entered = false;
  private given = nobody;

  constructor() {
    this.place.readOnce();
    void this.place.getLocation();
    onNewDay(() => this.newDay());
  }

  // Coming and going

  ionViewWillEnter(): void {
    void this.enter();
  }

  ionViewWillLeave(): void {
    this.stay++;
    this.user.captureimage = '';
  }

  /** The page may still stand as it was left, as behind the form of a new party. It begins anew for another party only. */
  private async enter(): Promise<void> {
    const stay = ++this.stay;
    const { entered } = this;
    this.entered = true;
    this.curdt = getDtTmNew(Date.now());
    const given = handedOver(this.user);
    this.user.varParty = '';
    if (!entered || given.party) this.begin(given);
    const left = await this.trip.back<LeftForm<Entry>>(this.page, !!given.party);
    if (stay !== this.stay) return;
    if (left) this.comeBack(left.form, left.picture);
    if (!this.details.flex_arr) void this.details.load();
    void this.allparty();
    await this.lists.load();
    if (stay === this.stay) this.listed();
  }

  private begin(given = nobody): void {
    this.given = given;
    this.start({ ...this.emptyEntry(), party: given.party });
  }

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.entry, this.disable_save);
  }

  /** A form that stands open overnight follows up today, and offers the work that there is by now. */
  private newDay(): void {
    this.unsaved.renew<WorkEntry>(this.entry, { followdt: today() });
    this.curdt = getDtTmNew(Date.now());
    void this.parties.load(this.allparty);
  }

  /** Empties the whole form. */
  protected clear(): void {
    if (this.disable_save) return;
    this.user.captureimage = '';
    this.begin();
    void this.allparty();
    void this.lists.refresh();
  }

  /** All lists are there. */
  protected listed(): void {
    // Only some forms go on then.
  }

  /** Begins another record. */
  protected start(entry: Entry): void {
    forgive();
    this.entry = entry;
    this.unsaved.begin(entry);
    this.key.renew();
    this.segment = 'basic';
    this.details.answer();
    this.locate();
  }

  /** From the camera the form comes back as it was left, with the picture. Only its follow-up starts again today. */
  private comeBack({ entry, filled, details, key }: LeftForm<Entry>, picture: string): void {
    const webcamImage = picture || entry.webcamImage;
    this.start({ ...entry, webcamImage, followdt: today() });
    this.unsaved.filled = { ...filled, followdt: this.entry.followdt };
    this.key.resume(key);
    this.details.answer(fields => restoreDetails(fields, details));
  }

  protected openclosecamera(): void {
    const { entry, unsaved, details, key } = this;
    const { filled } = unsaved;
    const form: LeftForm<Entry> = { entry, filled, details: heldDetails(details.flex_arr ?? []), key };
    void this.trip.leave(this.page, form, this.action);
  }

  /** Reads the parties, and fills in the one that was handed over or the only one that the user has. */
  protected readonly allparty = async (): Promise<void> => {
    const { entry, stay, given } = this;
    const rows = await this.parties.load(this.allparty);
    if (!rows || stay !== this.stay || entry !== this.entry || entry.party !== given.party) return;
    const row = this.user.fix_party === 'Y' ? rows[0] : given.party ? rowOf(rows, given) : undefined;
    this.given = nobody;
    if (row) this.take({ ...pickedParty(row, this.keepsDetails()), party: given.party || row.PARTY }, true);
    else if (!given.party) this.unhanded();
  };

  /** Nobody has handed a party over. */
  protected unhanded(): void {
    // Only some forms go on then.
  }

  // What follows from the form

  /** What the company presets holds until something else is chosen. */
  protected get action(): string {
    return this.entry.action || this.lists.action;
  }

  protected get distance(): string {
    return this.entry.party ? distanceText(this.place, this.entry.allowed_mtr) : '';
  }

  /** Who works on a complaint sees what its customer was asked. */
  protected keepsDetails = (): boolean => this.user.comdetail_allowed === 'Y' && this.user.complaint_allowed === 'N';

  /** Leaving the details by the tab only reminds of what is missing. */
  protected turnTo(segment: 'basic' | 'detail'): void {
    if (segment === 'basic') this.turnBack();
    this.segment = segment;
  }

  /** The form comes back once the numbers that an answer asks for are there. */
  protected turnBack(): void {
    this.questions()?.backtobasic();
  }

  // Filling in the form

  protected async partyList(): Promise<void> {
    const { stay } = this;
    const picked = await this.parties.pick();
    if (picked && stay === this.stay) this.take(picked);
  }

  protected take(picked: PickedParty, byItself = false): void {
    const { entry, unsaved } = this;
    const values = this.taken(picked);
    if (byItself) unsaved.fill(entry, values);
    else Object.assign(entry, values);
    if (this.keepsDetails()) this.details.answer(fields => takeValues(fields, picked));
    this.locate();
  }

  private locate(): void {
    const { party, party_lat, party_long } = this.entry;
    this.place.measureTo(party ? (party_lat ?? null) : undefined, party_long);
  }

  protected async calluser(): Promise<void> {
    const picked = await this.pickers.oneUser(this.lists.user_list, 'COMPLAINT_USERS');
    if (picked) Object.assign(this.entry, { allocate_to: picked.USR ?? '', allocate_phone: picked.PHONE ?? '' });
  }

  /** Some actions mark the working day: they bring the party at which days begin. */
  protected async callFlwAct(): Promise<void> {
    const picked = await this.pickers.value('FOLLOWLIST', this.lists.followList);
    if (!picked) return;
    const [action, base] = [picked.NAME ?? '', picked.PRODISC];
    if (this.entry.alldisable) Object.assign(this.entry, this.dayEntry(), { remark: '' });
    this.entry.action = action;
    this.locate();
    if (base) await this.setparty(action, base);
  }

  private async setparty(action: string, base: string): Promise<void> {
    const { stay, lists, user, place } = this;
    const name = isOfDay(action) ? baseName(user, action as 'ATTENDANCE', lists.followList) : base;
    const row = await this.parties.dayParty(name, place, this.office);
    if (!row || stay !== this.stay || this.entry.action !== action) return;
    Object.assign(this.entry, this.dayEntry(row), { remark: attendanceRemark(user.varUsr) });
    this.locate();
  }
}
