import { NgTemplateOutlet } from '@angular/common';
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { getday, getDtTmNew, getFormatDt, inputDate, wireDay } from '../../platform/dates';
import { toInitialCap } from '../../platform/text';
import { CheckProjectRow } from '../../session/rows/complaints';
import { SaveKey } from '../../session/save-key';
import { PickedParty, pickedParty } from '../../session/user/party';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../../shared/answer';
import { baseName, isOfDay } from '../../shared/attendance/base-party';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { distanceText } from '../../shared/distance';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { Overlays } from '../../shared/overlays.service';
import { PartyPosition } from '../../shared/party-position';
import { PhotoTrip } from '../../shared/photo-trip.service';
import { Pickers } from '../../shared/pickers.service';
import { forgive, refuse } from '../../shared/refuse';
import { attendanceRemark, handedOver, rowOf, WorkParties } from '../work-parties';
import { callTypesFor, MilestoneEntry, milestonesOf, toAllocate } from './milestones';
import {
  dayProject,
  emptyProject,
  ProjectEntry,
  projectVisit,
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
    BottomBarComponent,
    FieldComponent,
    FormsModule,
    IconButtonComponent,
    IconComponent,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonToolbar,
    NetworkBannerComponent,
    NgTemplateOutlet,
  ],
  providers: [PartyPosition, ProjectLists, WorkParties],
})
export class CheckinprojectPage implements ViewWillEnter, ViewWillLeave {
  protected readonly user = inject(UserService);
  protected readonly lists = inject(ProjectLists);
  protected readonly place = inject(PartyPosition);
  protected readonly parties = inject(WorkParties);
  private readonly trip = inject(PhotoTrip);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);

  protected readonly getday = getday;
  protected readonly toInitialCap = toInitialCap;
  protected readonly wireDay = wireDay;
  protected readonly today = inputDate(Date.now());
  /** Whether the user gives milestones away; the others reply to theirs. */
  protected readonly creates = this.user.complaint_allowed === 'Y';
  protected curdt = getDtTmNew(Date.now());
  protected entry = emptyProject();
  protected mycallist: MilestoneEntry[] = [];
  protected disable_save = false;
  private readonly key = new SaveKey();
  /** What the service knows of the chosen project's milestones. */
  private currentcalldetail: Promise<CheckProjectRow[] | undefined> = Promise.resolve([]);
  /** Changes whenever the page is entered or left: what was asked before must not fill the form then. */
  private stay = 0;
  private given = handedOver(this.user);

  constructor() {
    Object.assign(this.place, { calllocation: 3, pause: 3000 });
  }

  ionViewWillEnter(): void {
    void this.myconstfunc();
  }

  ionViewWillLeave(): void {
    this.stay++;
    this.user.captureimage = '';
  }

  // Starting

  private async myconstfunc(): Promise<void> {
    const stay = ++this.stay;
    this.curdt = getDtTmNew(Date.now());
    this.given = handedOver(this.user);
    this.user.varParty = '';
    this.start({ ...emptyProject(), party: this.given.party });
    void this.place.getLocation();
    void this.lists.load();
    const left = await this.trip.back<ProjectEntry>('checkinproject');
    if (stay !== this.stay) return;
    if (!left) return this.allparty();
    const webcamImage = left.picture || left.form.webcamImage;
    this.start({ ...left.form, webcamImage, followdt: getFormatDt(Date.now()) });
    await this.parties.load(this.allparty);
  }

  private start(entry: ProjectEntry): void {
    forgive();
    this.entry = entry;
    this.mycallist = [];
    this.currentcalldetail = Promise.resolve([]);
    this.locate();
  }

  private readonly allparty = async (): Promise<void> => {
    const { stay, given } = this;
    const rows = await this.parties.load(this.allparty);
    if (!rows || stay !== this.stay || !given.party || this.entry.party !== given.party) return;
    const row = rowOf(rows, given);
    if (row) this.take({ ...pickedParty(row, false), party: given.party });
  };

  /** Empties the whole form. */
  protected clear(): void {
    this.user.captureimage = '';
    this.given = { party: '', complaint_no: '' };
    this.start(emptyProject());
    void this.lists.refresh();
  }

  // What follows from the form

  /** What the company presets holds until something else is chosen. */
  protected get action(): string {
    return this.entry.action || this.lists.action;
  }

  protected get distance(): string {
    return this.entry.party ? distanceText(this.place, this.entry.allowed_mtr) : '';
  }

  /** The short name and the type stand where the picture's button leaves them room. */
  protected showsProject = (): boolean => this.creates !== (this.user.camera_allowed === 'Y');

  // Filling in the form

  protected async partyList(): Promise<void> {
    const { stay } = this;
    const picked = await this.parties.pick();
    if (picked && stay === this.stay) this.take(picked);
  }

  private take(picked: PickedParty): void {
    Object.assign(this.entry, takeProject(picked, this.creates));
    this.mycallist = [];
    this.locate();
    if (this.creates) this.currentcalldetail = this.lists.getprojectdetail(this.entry.party);
  }

  private locate(): void {
    const { party, party_lat, party_long } = this.entry;
    const { lat, long } = this.place;
    const known = { party_lat: party ? (party_lat ?? null) : undefined, party_long, distancem: undefined };
    Object.assign(this.place, known, { location_msg: '' });
    if (party && lat !== undefined && long !== undefined) this.place.diffkm({ latitude: lat, longitude: long });
  }

  protected async callctype(): Promise<void> {
    const { lists, entry } = this;
    const offered = callTypesFor(entry.projecttype, lists.projecttypeList, lists.currentcalllist);
    const picked = await this.pickers.value('CURRENTCALLLIST', offered);
    if (!picked || entry !== this.entry) return;
    const known = (await this.currentcalldetail) ?? (await this.askAgain(entry.party));
    if (!known || entry !== this.entry) return;
    entry.calltype = picked.NAME ?? '';
    // Elsewhere the call types are kinds of complaints, and none of them is a milestone.
    const rows = this.user.app_type === 'PROJECT' ? lists.currentcalllist : [];
    this.mycallist = milestonesOf(entry.calltype, entry, rows, known);
  }

  /** Without an answer nobody knows which milestones are taken. */
  private askAgain(party: string): Promise<CheckProjectRow[] | undefined> {
    this.currentcalldetail = this.lists.getprojectdetail(party);
    return this.currentcalldetail;
  }

  protected async calluser(): Promise<void> {
    const picked = await this.pickers.oneUser(this.lists.user_list, 'COMPLAINT_USERS');
    if (picked) this.entry.allocate_to = picked.USR ?? '';
  }

  private free = (): MilestoneEntry[] => this.mycallist.filter(({ SELECTEDYN }) => SELECTEDYN === 'N');
  protected get allcall(): boolean {
    const free = this.free();
    return free.length > 0 && free.every(({ SELECTEDBOOL }) => SELECTEDBOOL);
  }
  protected selallcall(SELECTEDBOOL: boolean): void {
    for (const row of this.free()) row.SELECTEDBOOL = SELECTEDBOOL;
  }

  protected async openCalendar(): Promise<void> {
    const day = await this.overlays.modal<string>('calendar', { option: { value: this.entry.followdt } });
    if (day) this.entry.followdt = day;
  }

  /** Some actions mark the working day: they bring the party at which days begin. */
  protected async callFlwAct(): Promise<void> {
    const picked = await this.pickers.value('FOLLOWLIST', this.lists.followList);
    if (!picked) return;
    if (this.entry.alldisable) Object.assign(this.entry, dayProject(), { remark: '' });
    this.entry.action = picked.NAME ?? '';
    this.locate();
    if (picked.PRODISC) await this.setparty(this.entry.action, picked.PRODISC);
  }

  private async setparty(action: string, base: string): Promise<void> {
    const { stay, lists, user, place } = this;
    const name = isOfDay(action) ? baseName(user, action as 'ATTENDANCE', lists.followList) : base;
    const row = await this.parties.dayParty(name, place, { station: '', state: '' });
    if (!row || stay !== this.stay || this.entry.action !== action) return;
    Object.assign(this.entry, dayProject(row), { remark: attendanceRemark(user.varUsr) });
    this.locate();
  }

  // The picture

  protected openclosecamera(): void {
    void this.trip.leave('checkinproject', this.entry, this.action);
  }

  protected async viewimage(): Promise<void> {
    const picture = { type: 'MARKVISIT', img: this.entry.webcamImage };
    if ((await this.overlays.modal('vstconzoom', picture)) === 'NOIMAGE') this.entry.webcamImage = '';
  }

  // Saving

  protected async saveVisit(): Promise<void> {
    const { user, place, lists } = this;
    if (this.disable_save) return;
    const entry = { ...this.entry, action: this.action };
    const free = this.creates ? toAllocate(this.mycallist) : undefined;
    const refused = refusal(entry, free, place.lat !== undefined, user);
    if (refused) return refuse(user, refused);

    this.disable_save = true;
    const sent = free ?? [replyEntry(entry)];
    const body = projectVisit(user, entry, sent, place) + this.key.pair;
    const answer = await answerToSave(user, user.saveVisit_project(body), () => this.saveVisit());
    if (answer) user.showtoast(answer.message ?? '');
    this.disable_save = answer?.status === 'Success';
    if (!this.disable_save) return;
    this.key.renew();
    tellOfProject(user, entry, sent, lists);
    await user.navCtrl.navigateRoot('/dashboard');
  }
}
