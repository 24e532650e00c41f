import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { getFormatDt, inputDate } from '../../platform/dates';
import { toInitialCap } from '../../platform/text';
import { CheckProjectRow } from '../../session/rows/complaints';
import { PickedParty } from '../../session/user/party';
import { formParts } from '../../shared/form/form-parts';
import { answerToSave } from '../../shared/request/answer';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { PartyPosition } from '../../shared/party/party-position';
import { PhotoFieldComponent } from '../../shared/photo/photo-field.component';
import { refuse } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { CallType, typeOf } from '../call-type';
import { ComplaintDetails } from '../detail-fields/complaint-details';
import { DetailFieldsComponent } from '../detail-fields/detail-fields.component';
import { WorkParties } from '../work-parties';
import { FollowupFieldsComponent } from '../work-form/followup-fields.component';
import { PartyFieldComponent } from '../work-form/party-field.component';
import { WorkBarComponent } from '../work-form/work-bar.component';
import { WorkForm } from '../work-form/work-form';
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
} from './project-entry';
import { ProjectLists } from './project-lists';

/** Gives the milestones of a project to a user, or records that user's reply to one of them. */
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
  providers: [ComplaintDetails, PartyPosition, ProjectLists, UnsavedForm, WorkParties],
})
export class CheckinprojectPage extends WorkForm<ProjectEntry> {
  protected readonly lists = inject(ProjectLists);

  protected readonly page = 'checkinproject';
  protected readonly emptyEntry = emptyProject;
  protected readonly dayEntry = dayProject;
  protected readonly toInitialCap = toInitialCap;
  protected readonly getFormatDt = getFormatDt;
  protected readonly today = inputDate(Date.now());
  /** Whether the user gives milestones away; the others reply to theirs. */
  protected readonly creates = this.user.complaint_allowed === 'Y';
  protected entry = emptyProject();
  protected mycallist: MilestoneEntry[] = [];
  /** What the service knows of the chosen project's milestones. */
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
    if (this.creates) this.currentcalldetail = this.lists.getprojectdetail(this.entry.party);
  }

  // What follows from the form

  /** Elsewhere than in projects the call types are kinds of complaints. */
  protected get typed(): Pick<CallType, 'calltype' | 'comp_seq' | 'enqDetail'> {
    const { entry, lists, user } = this;
    const { calltype, complaint_no } = entry;
    if (user.app_type === 'PROJECT') return { calltype, comp_seq: '', enqDetail: '' };
    const taken = complaint_no ? { calltype, complaint_no, comp_blno: 0, cust_callno: '' } : undefined;
    return typeOf({ entry: { calltype, taken }, fixed: lists.fixed, rows: lists.currentcalltype }, user);
  }

  /** The short name and the type stand where the picture's button leaves them room. */
  protected showsProject = (): boolean => this.creates !== (this.user.camera_allowed === 'Y');

  // The milestones

  protected async callctype(): Promise<void> {
    const { lists, entry } = this;
    // The project's type decides what is on offer.
    if (!entry.party) return refuse(this.user, ['party', 'Please select Party.']);
    const offered = callTypesFor(entry.projecttype, lists.projecttypeList, lists.currentcalltype);
    const picked = await this.pickers.value('CURRENTCALLLIST', offered);
    if (!picked || entry !== this.entry) return;
    const known = (await this.currentcalldetail) ?? (await this.askAgain(entry.party));
    if (!known || entry !== this.entry) return;
    entry.calltype = picked.NAME ?? '';
    // Elsewhere the call types are kinds of complaints, and none of them is a milestone.
    const rows = this.user.app_type === 'PROJECT' ? lists.currentcalltype : [];
    this.mycallist = milestonesOf(entry.calltype, entry, rows, known);
  }

  /** Without an answer nobody knows which milestones are taken. */
  private askAgain(party: string): Promise<CheckProjectRow[] | undefined> {
    this.currentcalldetail = this.lists.getprojectdetail(party);
    return this.currentcalldetail;
  }

  private free = (): MilestoneEntry[] => this.mycallist.filter(({ SELECTEDYN }) => SELECTEDYN === 'N');
  protected get allcall(): boolean {
    const free = this.free();
    return free.length > 0 && free.every(({ SELECTEDBOOL }) => SELECTEDBOOL);
  }
  protected selallcall(SELECTEDBOOL: boolean): void {
    for (const row of this.free()) row.SELECTEDBOOL = SELECTEDBOOL;
  }

  // Saving

  protected async saveVisit(): Promise<void> {
    const { user, place, lists, stay } = this;
    if (this.disable_save) return;
    const entry = { ...this.entry, action: this.action, calltype: this.typed.calltype };
    const rows = this.creates ? this.mycallist : undefined;
    const refused = refusal(entry, rows, place.lat !== undefined, user);
    if (refused) return refuse(user, refused);

    this.disable_save = true;
    const sent = rows ? toAllocate(rows) : [replyEntry(entry)];
    const body = projectVisit(user, entry, sent, place) + this.key.pairFor(...recordOf(entry));
    const answer = await answerToSave(user, user.saveVisit_project(body), () => this.saveVisit());
    this.disable_save = false;
    if (answer) user.showtoast(answer.message ?? '');
    if (answer?.status !== 'Success') return;
    tellOfProject(user, entry, numbered(sent, answer.detail), lists);
    this.start(emptyProject());
    // The user may have opened another page meanwhile.
    if (stay === this.stay) await user.navCtrl.navigateRoot('/dashboard');
  }
}
