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

/** The values that the complaint form and the project form have in common. */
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
  /** The photo as a data URL. */
  webcamImage: string;
  /** Whether the form marks the working day, at a party that the company has set. */
  alldisable: boolean;
}

/** The state that is stored while the camera is open, with the save key: an earlier save may have lost its response. */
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

/** Whether the page is opened for another party or complaint than that of the stored form. */
const isOther = ({ entry, replyTo }: LeftForm<WorkEntry>, { party, complaint_no }: typeof nobody): boolean =>
  !!party && (entry.party !== party || (!!complaint_no && complaint_no !== replyTo));

/** The follow-up that others have changed since the record was picked. The form's proposal must not overwrite it. */
function since(before: VisitRow | undefined, { FOLLOWDT, FOLLOWACTION }: VisitRow): Partial<WorkEntry> {
  if (!before) return {};
  return {
    ...(FOLLOWDT && FOLLOWDT !== before.FOLLOWDT && { followdt: getFormatDt(FOLLOWDT) }),
    ...(FOLLOWACTION && FOLLOWACTION !== before.FOLLOWACTION && { action: FOLLOWACTION }),
  };
}

/** The common part of the complaint form and the project form: party, follow-up, photo, restoring and saving. */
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

  /** The route of the page. */
  protected abstract readonly page: string;
  protected abstract readonly lists: WorkLists;
  protected abstract entry: Entry;
  protected abstract emptyEntry(): Entry;
  /** The values that a picked party brings into the form. */
  protected abstract taken(picked: PickedParty): Partial<Entry>;
  /** Fills in the party at which the working day is marked. Without a row the user can choose a party again. */
  protected abstract dayEntry(row?: PartyRow): Partial<Entry>;
  /** The number of the complaint or milestone to which the form replies; "" for a new record. */
  protected abstract readonly replyTo: string;
  /** The form's values from the stored record to which it replies. */
  protected abstract stored(row: VisitRow): Partial<Entry>;
  /** Saves the form, or returns why it can't be saved. */
  protected abstract save(): Promise<Refusal | undefined>;
  /** Station and state of the base party, if the form has to create it for the working day. */
  protected readonly office: { station: string; state: string } = { station: '', state: '' };

  protected curdt = getDtTmNew(Date.now());
  protected segment: 'basic' | 'detail' = 'basic';
  protected disable_save = false;
  protected readonly key = new SaveKey();
  /** Changes whenever the page is entered or left, so that responses to earlier requests don't fill the form. */
  protected stay = 0;
  private entered = false;
  private isAsking = false;
  private given = nobody;
  /** The record to which the form replies, as it was when the user picked it. */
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

  /** The page may have stayed open below another one. Then it keeps its form, unless a party was handed over. */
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
      // A form that stayed open isn't replaced by a stored one, even if the user has entered nothing yet.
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

  /** A form may stay open overnight: its proposed dates move to the new day, and the parties are loaded again. */
  protected newDay(): void {
    this.renewDay();
    this.curdt = getDtTmNew(Date.now());
    void this.parties.load(this.allparty);
  }

  /** Sets the proposed date to today, unless the user has chosen another one. */
  private renewDay(): void {
    const { entry, user } = this;
    const marked = entry.alldisable && { remark: attendanceRemark(user.varUsr) };
    // The server may have stored a record whose response was lost, so its date stays. A working day is always today's.
    const moves = this.marksDay || !this.key.isPending;
    this.unsaved.renew<WorkEntry>(entry, { ...(moves && { followdt: today() }), ...marked });
  }

  /** Empties the whole form. Returns false if the user wants to keep the input. */
  protected async clear(): Promise<boolean> {
    if (this.disable_save || (this.unsaved.isEntered(this.held) && !(await emptiesForm(this.user)))) return false;
    this.user.captureimage = '';
    this.begin();
    void this.allparty();
    void this.lists.refresh();
    return true;
  }

  /** Called when all lists are loaded. */
  protected listed(): void {
    // Only some forms need this.
  }

  /** Starts a new record. */
  protected start(entry: Entry): void {
    forgive();
    this.entry = entry;
    this.unsaved.begin(entry);
    this.key.renew();
    this.segment = 'basic';
    this.details.answer();
    this.locate();
  }

  /** Restores the form that was stored for the camera, and adds the picture. */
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

  /** Loads the parties, and fills in the one that was handed over, or the only one that the user has. */
  protected readonly allparty = async (): Promise<void> => {
    const { entry, stay, given } = this;
    const rows = await this.parties.load(this.allparty);
    if (!rows || stay !== this.stay || entry !== this.entry || entry.party !== given.party) return;
    const row = this.user.fix_party === 'Y' ? rows[0] : given.party ? rowOf(rows, given) : undefined;
    this.given = nobody;
    if (row) this.take({ ...pickedParty(row, this.keepsDetails()), party: given.party || row.PARTY }, true);
    else if (!given.party) this.unhanded();
  };

  /** Called if no party was handed over. */
  protected unhanded(): void {
    // Only some forms need this.
  }

  // Values that result from the form

  /** The form with its answers to the company's questions. */
  protected get held(): Entry & Answers {
    return { ...this.entry, ...answersOf(this.details.flex_arr) };
  }

  /** The text that tells the user what they are waiting for. */
  protected get progress(): string {
    if (!this.disable_save) return '';
    if (this.isAsking) return 'Waiting for the questions';
    return this.entry.webcamImage ? 'Saving and Uploading' : 'Saving';
  }

  /** The chosen action, or the one that the company presets. */
  protected get action(): string {
    return this.entry.action || this.lists.action;
  }

  /** Whether the form marks the working day, which needs only a party and a remark. */
  protected get marksDay(): boolean {
    return isOfDay(this.action);
  }

  protected get distance(): string {
    return this.entry.party ? distanceText(this.place, this.entry.allowed_mtr) : '';
  }

  /** Users who work on a complaint see the answers from its registration. */
  protected keepsDetails = (): boolean => this.user.comdetail_allowed === 'Y' && this.user.complaint_allowed === 'N';

  /** Switches the tab. A user who leaves the details this way is only reminded of missing numbers. */
  protected turnTo(segment: 'basic' | 'detail'): void {
    if (segment === 'basic') this.turnBack();
    this.segment = segment;
  }

  /** Leads back to the form, unless an answer requires numbers that are still missing. */
  protected turnBack(): void {
    this.questions()?.backtobasic();
  }

  /** Save appears in place of "Done" and gets the focus, but late enough that a double Enter doesn't press it. */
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
    // The values of a complaint are stored ones, not the user's input. A party that the user has picked is input.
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

  /** Lets the user choose the action. Some actions have a fixed party, such as the base party for the working day. */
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

  /** While this runs, the form is inert. */
  protected readonly saveVisit = async (): Promise<void> => {
    if (this.disable_save) return;
    this.disable_save = true;
    const refused = await this.save().finally(() => (this.disable_save = false));
    // The form is still inert, so the field can't have the focus yet.
    if (refused) setTimeout(() => refuse(this.user, refused, reason => this.place.tellRefusal(reason)));
  };

  /** Reads the position again, since the user may have moved meanwhile. Returns false if it is required but unknown. */
  protected async isLocated(): Promise<boolean> {
    await this.place.bringUpToDate();
    return this.user.allowed_gpssave !== 'Y' || this.place.lat !== undefined;
  }

  /**
   * Loads what a save needs and is still missing, such as the company's questions: a record without it would lack
   * answers, or the code that closes it. Returns false if that fails.
   */
  protected async isReady(): Promise<boolean> {
    this.isAsking = true;
    const isReady = await this.lists.isKnown();
    this.isAsking = false;
    if (!isReady) this.user.showtoast('The questions of this form did not arrive. It is not saved yet.');
    return isReady;
  }

  /** Loads the stored record before a reply is saved, so that only the user's own changes are written. */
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
        // If the form doesn't show the date, the stored one stays.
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
