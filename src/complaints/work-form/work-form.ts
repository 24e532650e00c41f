import { Directive, ElementRef, inject, viewChild } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { getDtTmNew, getFormatDt, isDate } from '../../platform/dates';
import { onNewDay, today } from '../../platform/today';
import { PartyRow, VisitRow } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { PickedParty, pickedParty } from '../../session/user/party';
import { emptiesForm } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { MayBeLeft } from '../../shared/form/leaving';
import { baseName, isOfDay } from '../../shared/attendance/base-party';
import { Coordinate, distanceText } from '../../shared/party/distance';
import { PartyPosition } from '../../shared/party/party-position';
import { LeftForms } from '../../shared/form/left-forms.service';
import { Pickers } from '../../shared/picker/pickers.service';
import { worksOnOwn } from '../../shared/task/own-work';
import { forgive, Refusal, refuse } from '../../shared/form/refuse';
import { isClosed, isPassedOn, UnsavedForm } from '../../shared/form/unsaved-form';
import { storedTask } from '../../shared/task/stored-task';
import { ComplaintDetails } from '../detail-fields/complaint-details';
import {
  Answers,
  answersOf,
  HeldDetails,
  heldDetails,
  restoreDetails,
  storedAnswers,
  takeAnswers,
  takeValues,
} from '../detail-fields/detail-fields';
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
  replyTo: string;
  before?: VisitRow;
}

export const notLocated: Refusal = ['', 'Location not available'];

const nobody = { party: '', complaint_no: '' };

/** Whether the page is opened for another party or complaint than that of a lost form. */
const isOther = ({ entry, replyTo }: LeftForm<WorkEntry>, { party, complaint_no }: typeof nobody): boolean =>
  !!party && (entry.party !== party || (!!complaint_no && complaint_no !== replyTo));

/** How others have gone on since then: what the form proposes on its own must not take the place of that. */
function since(before: VisitRow | undefined, { FOLLOWDT, FOLLOWACTION }: VisitRow): Partial<WorkEntry> {
  if (!before) return {};
  return {
    ...(FOLLOWDT && FOLLOWDT !== before.FOLLOWDT && { followdt: getFormatDt(FOLLOWDT) }),
    ...(FOLLOWACTION && FOLLOWACTION !== before.FOLLOWACTION && { action: FOLLOWACTION }),
  };
}

/** The form for a complaint or a project's milestones: its party, its follow-up, its photo, and how it comes and goes. */
@Directive()
export abstract class WorkForm<Entry extends WorkEntry> implements ViewWillEnter, ViewWillLeave {
  protected readonly user = inject(UserService);
  protected readonly place = inject(PartyPosition);
  protected readonly parties = inject(WorkParties);
  protected readonly details = inject(ComplaintDetails);
  protected readonly pickers = inject(Pickers);
  private readonly leftForms = inject(LeftForms);
  protected readonly unsaved = inject(UnsavedForm);
  private readonly questions = viewChild(DetailFieldsComponent);
  private readonly saveButton = viewChild<ElementRef<HTMLElement>>('saveButton');

  /** The page's own address. */
  protected abstract readonly page: string;
  protected abstract readonly lists: WorkLists;
  protected abstract entry: Entry;
  protected abstract emptyEntry(): Entry;
  /** What a picked party brings into the form. */
  protected abstract taken(picked: PickedParty): Partial<Entry>;
  /** The party at which the working day is marked; without one the form is free again. */
  protected abstract dayEntry(row?: PartyRow): Partial<Entry>;
  /** The number of the complaint or milestone to which the form replies; "" for a new record. */
  protected abstract readonly replyTo: string;
  /** What the form holds of that record. */
  protected abstract stored(row: VisitRow): Partial<Entry>;
  /** Saves the form, or says why it can't be saved. */
  protected abstract save(): Promise<Refusal | undefined>;
  /** Where the party stands that is made for the working day. */
  protected readonly office: { station: string; state: string } = { station: '', state: '' };

  protected curdt = getDtTmNew(Date.now());
  protected segment: 'basic' | 'detail' = 'basic';
  protected disable_save = false;
  protected readonly key = new SaveKey();
  /** Changes whenever the page is entered or left: what was asked before must not fill the form then. */
  protected stay = 0;
  private entered = false;
  private isAsking = false;
  private given = nobody;
  /** The record of a reply as it was when it was picked. */
  private before?: VisitRow;

  constructor() {
    this.leftForms.keepHidden(() => (this.mayBeLeft() !== true ? { page: this.page, form: this.left() } : undefined));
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
    const left = await this.leftForms.back<LeftForm<Entry>>(
      this.page,
      // What stands open has its own party, though its user has entered nothing yet.
      form => (entered && !given.party) || this.mayBeLeft() !== true || isOther(form, given),
    );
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
    return this.unsaved.mayBeLeft(this.held, this.disable_save);
  }

  /** A form that stands open overnight follows up or marks today, and offers the work that there is by now. */
  protected newDay(): void {
    this.renewDay();
    this.curdt = getDtTmNew(Date.now());
    void this.parties.load(this.allparty);
  }

  /** What nobody has chosen moves on to today. */
  private renewDay(): void {
    const { entry, user } = this;
    const marked = entry.alldisable && { remark: attendanceRemark(user.varUsr) };
    // A record may be stored, though its answer was lost. A working day is always marked today.
    const moves = this.marksDay || !this.key.isPending;
    this.unsaved.renew<WorkEntry>(entry, { ...(moves && { followdt: today() }), ...marked });
  }

  /** Empties the whole form. False where its user keeps what he has entered. */
  protected async clear(): Promise<boolean> {
    if (this.disable_save || (this.unsaved.isEntered(this.held) && !(await emptiesForm(this.user)))) return false;
    this.user.captureimage = '';
    this.begin();
    void this.allparty();
    void this.lists.refresh();
    return true;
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

  /** From the camera the form comes back as it was left, with the picture. */
  private comeBack({ entry, filled, details, key, before }: LeftForm<Entry>, picture: string): void {
    this.given = nobody;
    this.start({ ...entry, webcamImage: picture || entry.webcamImage });
    this.unsaved.filled = filled;
    this.key.resume(key);
    this.renewDay();
    this.before = before;
    this.details.answer(fields => restoreDetails(fields, details));
  }

  private left(): LeftForm<Entry> {
    const { entry, unsaved, key, replyTo, before } = this;
    const { filled } = unsaved;
    const details = heldDetails(this.details.flex_arr ?? []);
    return { entry, filled, details, key, replyTo, before };
  }

  protected openclosecamera(): void {
    void this.leftForms.toCamera(this.page, this.left(), this.action);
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

  /** The form with its answers to the company's questions. */
  protected get held(): Entry & Answers {
    return { ...this.entry, ...answersOf(this.details.flex_arr) };
  }

  /** What the user waits for. */
  protected get progress(): string {
    if (!this.disable_save) return '';
    if (this.isAsking) return 'Waiting for the questions';
    return this.entry.webcamImage ? 'Saving and Uploading' : 'Saving';
  }

  /** What the company presets holds until something else is chosen. */
  protected get action(): string {
    return this.entry.action || this.lists.action;
  }

  /** A mark of the working day needs only its party and a remark. */
  protected get marksDay(): boolean {
    return isOfDay(this.action);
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

  /** Save takes the place of "Done", and its focus, but not the second Enter of an impatient user. */
  protected finishDetails(): void {
    this.turnBack();
    setTimeout(() => this.saveButton()?.nativeElement.focus(), 350);
  }

  // Filling in the form

  protected async partyList(): Promise<void> {
    const { stay } = this;
    const picked = await this.parties.pick(this.allparty);
    if (picked && stay === this.stay) this.take(picked);
  }

  protected take(picked: PickedParty, byItself = false): void {
    const { entry, unsaved } = this;
    const values = this.taken(picked);
    // A complaint's own state is stored; another party is what the user has entered.
    if (byItself || worksOnOwn(this.user)) unsaved.fill(entry, values);
    else Object.assign(entry, values);
    if (this.keepsDetails()) {
      this.details.answer(fields => {
        takeValues(fields, picked);
        unsaved.fill({}, answersOf(fields));
      });
    }
    void this.remember();
    this.locate();
  }

  private async remember(): Promise<void> {
    const { replyTo } = this;
    this.before = undefined;
    const rows = replyTo ? await storedTask(this.user, { COMPLAINT_NO: replyTo }) : undefined;
    if (replyTo === this.replyTo) this.before = rows?.[0];
  }

  private locate(): void {
    const { party, party_lat, party_long } = this.entry;
    this.place.measureTo(party ? (party_lat ?? null) : undefined, party_long);
  }

  protected async calluser(): Promise<void> {
    const rows = await this.lists.colleagues();
    const picked = rows && (await this.pickers.oneUser(rows, 'COMPLAINT_USERS'));
    if (picked) Object.assign(this.entry, { allocate_to: picked.USR ?? '', allocate_phone: picked.PHONE ?? '' });
  }

  /** Some actions mark the working day: they bring the party at which days begin. */
  protected async callFlwAct(): Promise<void> {
    const rows = await this.lists.actions();
    const picked = rows && (await this.pickers.value('FOLLOWLIST', rows));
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
    Object.assign(this.entry, this.dayEntry(row));
    this.unsaved.fill<WorkEntry>(this.entry, { remark: attendanceRemark(user.varUsr) });
    this.locate();
  }

  // Saving

  /** The form rests meanwhile. */
  protected readonly saveVisit = async (): Promise<void> => {
    if (this.disable_save) return;
    this.disable_save = true;
    const refused = await this.save();
    this.disable_save = false;
    // The field can't have the focus before.
    if (refused) setTimeout(() => refuse(this.user, refused, reason => this.place.tellRefusal(reason)));
  };

  /** The record says where its user is now, which may be far from where he opened the page. */
  protected async isLocated(): Promise<boolean> {
    await this.place.bringUpToDate();
    return this.user.allowed_gpssave !== 'Y' || this.place.lat !== undefined;
  }

  /** A record without the company's questions would lack what they want, and the code that protects its end. */
  protected async isReady(): Promise<boolean> {
    this.isAsking = true;
    const isReady = await this.lists.isKnown();
    this.isAsking = false;
    if (!isReady) this.user.showtoast('The questions of this form did not arrive. It is not saved yet.');
    return isReady;
  }

  /** A reply changes what its user has changed. All else stays as others have left it meanwhile. */
  protected async catchUp(): Promise<boolean> {
    const { user, entry, before, held, replyTo } = this;
    const fields = this.details.flex_arr ?? [];
    const isCurrent = await this.unsaved.catchUp<VisitRow[] | undefined, Entry & Answers>(user, held, {
      request: storedTask(user, { COMPLAINT_NO: replyTo }),
      again: this.saveVisit,
      read: rows => {
        const row = rows?.[0];
        if (!row) return isPassedOn;
        if (row.FOLLOWACTION === 'CLOSE' && row.CLOSE_USR !== user.varUsr) return isClosed;
        // Where the form shows no date, it moves none.
        const kept = user.shwfollowdt !== 'Y' && isDate(row.FOLLOWDT) && { followdt: getFormatDt(row.FOLLOWDT) };
        return { ...since(before, row), ...kept, ...this.stored(row), ...storedAnswers(fields, row) } as Partial<
          Entry & Answers
        >;
      },
    });
    for (const name of Object.keys(entry) as (keyof Entry)[]) entry[name] = held[name];
    takeAnswers(fields, held);
    return isCurrent;
  }
}
