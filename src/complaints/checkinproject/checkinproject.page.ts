import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { getFormatDt, inputDate } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { toInitialCap } from '../../platform/text';
import { today } from '../../platform/today';
import { VisitRow } from '../../session/rows';
import { CheckProjectRow } from '../../session/rows/complaints';
import { PickedParty } from '../../session/user/party';
import { formParts } from '../../shared/form/form-parts';
import { answerToSave } from '../../shared/request/answer';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { ComplaintRules } from '../../shared/task/complaint-rules';
import { Overlays } from '../../shared/picker/overlays.service';
import { PartyPosition } from '../../shared/party/party-position';
import { PhotoFieldComponent } from '../../shared/photo/photo-field.component';
import { Refusal, refuse } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { CallType, typeOf } from '../call-type';
import { ComplaintDetails } from '../detail-fields/complaint-details';
import { DetailFieldsComponent } from '../detail-fields/detail-fields.component';
import { closeComplaint } from '../notices';
import { WorkParties } from '../work-parties';
import { FollowupFieldsComponent } from '../work-form/followup-fields.component';
import { PartyFieldComponent } from '../work-form/party-field.component';
import { WorkBarComponent } from '../work-form/work-bar.component';
import { notLocated, WorkForm } from '../work-form/work-form';
import { callTypesFor, MilestoneEntry, milestonesOf, numbered, toAllocate } from './milestones';
import {
  dayProject,
  emptyProject,
  ProjectEntry,
  projectVisit,
  recordOf,
  refusal,
  replyEntry,
  takeProject,
  tellOfProject,
  toldOf,
} from './project-entry';
import { ProjectLists } from './project-lists';

/** Allocates the milestones of a project to a user, or records the user's reply to one of them. */
@Component({
  selector: 'app-checkinproject',
  templateUrl: './checkinproject.page.html',
  styleUrl: './checkinproject.page.scss',
  imports: [
    formParts,
    BottomBarComponent,
    DetailFieldsComponent,
    FollowupFieldsComponent,
    IonContent,
    PartyFieldComponent,
    PhotoFieldComponent,
    WorkBarComponent,
  ],
  providers: [ComplaintDetails, ComplaintRules, PartyPosition, ProjectLists, UnsavedForm, WorkParties],
})
export class CheckinprojectPage extends WorkForm<ProjectEntry> {
  protected readonly lists = inject(ProjectLists);
  private readonly overlays = inject(Overlays);
  private readonly rules = inject(ComplaintRules);

  protected readonly page = 'checkinproject';
  protected readonly emptyEntry = emptyProject;
  protected readonly dayEntry = dayProject;
  protected readonly toInitialCap = toInitialCap;
  protected readonly getFormatDt = getFormatDt;
  /** Whether the user allocates milestones. Other users reply to theirs. */
  protected readonly creates = this.user.complaint_allowed === 'Y';
  protected entry = emptyProject();
  protected mycallist: MilestoneEntry[] = [];
  /** The chosen project's milestones as the server knows them. */
  private currentcalldetail: Promise<CheckProjectRow[] | undefined> = Promise.resolve([]);

  protected override start(entry: ProjectEntry): void {
    super.start(entry);
    this.mycallist = [];
    this.currentcalldetail = Promise.resolve([]);
  }

  protected taken(picked: PickedParty): Partial<ProjectEntry> {
    return takeProject(picked, this.user);
  }

  protected override take(picked: PickedParty, byItself = false): void {
    super.take(picked, byItself);
    this.mycallist = [];
    if (this.creates) void this.readMilestones();
  }

  protected get replyTo(): string {
    return this.entry.complaint_no;
  }

  protected stored({ ALLOCATE_TO }: VisitRow): Partial<ProjectEntry> {
    return { allocate_to: ALLOCATE_TO ?? '' };
  }

  /** Milestones in the table that aren't allocated yet get the new day's dates. */
  protected override newDay(): void {
    super.newDay();
    if (this.key.isPending) return;
    for (const row of this.free()) Object.assign(row, { ALLOCATE_DT: inputDate(today()), FOLLOWUP_DT: today() });
  }

  // Values that result from the form

  /** In editions other than "PROJECT", the call types are types of complaints. */
  protected get typed(): Pick<CallType, 'calltype' | 'comp_seq' | 'enqDetail'> {
    const { entry, lists, user } = this;
    const { calltype, complaint_no } = entry;
    if (user.app_type === 'PROJECT') return { calltype, comp_seq: '', enqDetail: '' };
    const taken = complaint_no ? { calltype, complaint_no, comp_blno: 0, cust_callno: '' } : undefined;
    return typeOf({ entry: { calltype, taken }, fixed: lists.fixed, rows: lists.currentcalltype ?? [] }, user);
  }

  /** The short name and the type stand where the picture's button leaves them room. */
  protected showsProject = (): boolean => this.creates !== (this.user.camera_allowed === 'Y');

  // The milestones

  protected async callctype(): Promise<void> {
    const { lists, entry } = this;
    // The call types depend on the project's type, so a project must be chosen first.
    if (!entry.party) return refuse(this.user, ['party', 'Please select Party.']);
    const [kinds, types] = await Promise.all([lists.kinds(), lists.callTypes()]);
    if (!kinds || !types) return;
    const offered = callTypesFor(entry.projecttype, kinds, types);
    const picked = await this.pickers.value('CURRENTCALLLIST', offered);
    const added = offered.filter(row => !types.includes(row));
    types.push(...added);
    // The user has just added a call type, of whose milestones the server hasn't told anything yet. So ask again.
    if (added.length) this.currentcalldetail = Promise.resolve(undefined);
    if (!picked || entry !== this.entry) return;
    const known = (await this.currentcalldetail) ?? (await this.readMilestones());
    if (!known || entry !== this.entry) return;
    entry.calltype = picked.NAME ?? '';
    // In other editions the call types are types of complaints, which have no milestones.
    const rows = this.user.app_type === 'PROJECT' ? types : [];
    this.mycallist = milestonesOf(entry.calltype, entry, rows, known);
  }

  /** Loads which milestones are allocated already; undefined if the request failed. */
  private readonly readMilestones = (): Promise<CheckProjectRow[] | undefined> =>
    (this.currentcalldetail = this.lists.getprojectdetail(this.entry.party, this.readMilestones));

  private free = (): MilestoneEntry[] => this.mycallist.filter(({ SELECTEDYN }) => SELECTEDYN === 'N');
  protected get allcall(): boolean {
    const free = this.free();
    return free.length > 0 && free.every(({ SELECTEDBOOL }) => SELECTEDBOOL);
  }
  protected selallcall(SELECTEDBOOL: boolean): void {
    for (const row of this.free()) row.SELECTEDBOOL = SELECTEDBOOL;
  }

  protected async pickTarget(row: MilestoneEntry): Promise<void> {
    const day = await this.overlays.modal<string>('calendar', { option: { from: today(), value: row.TARGET_DT } });
    if (day) row.TARGET_DT = inputDate(day);
  }

  // Saving

  protected async save(): Promise<Refusal | undefined> {
    const { user, place, lists, stay, saveVisit } = this;
    if (!(await this.isReady())) return undefined;
    const rows = this.creates ? this.mycallist : undefined;
    const refused = refusal(this.written, rows, place.lat !== undefined, user);
    if (refused) return refused;
    if (!(await this.isLocated())) return notLocated;
    const isReply = !!this.replyTo && !this.marksDay;
    if (isReply && !(await this.catchUp())) return undefined;
    const entry = this.written;
    const closes = isReply && entry.action === 'CLOSE';
    const OTP = closes ? await this.rules.closingCode(entry, saveVisit) : '';
    if (OTP === undefined) return undefined;

    const sent = rows ? toAllocate(rows) : [replyEntry(entry)];
    const body =
      projectVisit(user, entry, sent, place) + (OTP && pairs({ OTP })) + this.key.pairFor(...recordOf(entry));
    const answer = await answerToSave(user, user.saveVisit_project(body), saveVisit);
    if (answer) user.showtoast(answer.message ?? '');
    if (answer?.status !== 'Success') return undefined;
    const endsComplaint = closes && user.app_type === 'COMPLAINT';
    if (endsComplaint && !(await closeComplaint(user, toldOf(entry), { ...entry, OTP }, saveVisit))) return undefined;
    tellOfProject(user, entry, numbered(sent, answer.detail), lists);
    this.start(emptyProject());
    // The user may have opened another page meanwhile.
    if (stay === this.stay) await user.navCtrl.navigateRoot('/dashboard');
    return undefined;
  }

  /** The values as they are saved, with the preset action and the derived call type. */
  private get written(): ProjectEntry {
    return { ...this.entry, action: this.action, calltype: this.typed.calltype };
  }
}
