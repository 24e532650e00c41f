import { Component, inject, OnInit } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { filled, stamp } from '../../../platform/form';
import { BeatPlanRequest } from '../../../session/offline/entries';
import { OfflineService } from '../../../session/offline/offline.service';
import { StatusReply } from '../../../session/rows';
import type { UserAccountRow } from '../../../session/rows/dashboard';
import { BeatRow } from '../../../session/rows/visits';
import { SaveKey } from '../../../session/save-key';
import { AppStorage } from '../../../session/storage';
import { UserService } from '../../../session/user/user.service';
import { formParts } from '../../../shared/form/form-parts';
import { agreesToLeave, MayBeLeft } from '../../../shared/form/leaving';
import { isGone, UnsavedForm } from '../../../shared/form/unsaved-form';
import { answerOf, answerToSave } from '../../../shared/request/answer';
import { BottomBarComponent } from '../../../shared/bottom-bar/bottom-bar.component';
import { Pickers } from '../../../shared/picker/pickers.service';
import { refuse } from '../../../shared/form/refuse';

type ListReply<Row> = StatusReply & { DATA?: Row[] };

const emptyPlan = () => ({
  // Fields that are undefined aren't sent.
  pname: undefined as string | undefined,
  bname: undefined as string | undefined,
  day: '',
  usr: '',
  orderby: '' as string | number,
  sno: '',
  visitday: undefined as string | number | undefined,
});
type Plan = ReturnType<typeof emptyPlan>;

const storedPlan = (row: BeatRow): Plan => ({
  pname: row.PARTYNM ?? '',
  bname: row.BEATNM ?? '',
  day: row.ENTDAY ?? '',
  usr: row.USERNM ?? '',
  orderby: row.ORDER_BY ?? '',
  sno: row.SNO ?? '',
  visitday: row.VISIT_DAY ?? undefined,
});

/** The form for a beat plan, which says which party a user visits on which weekday. */
@Component({
  selector: 'app-beatplan',
  templateUrl: './beatplan.page.html',
  styleUrl: './beatplan.page.scss',
  imports: [formParts, BottomBarComponent, IonButtons, IonContent, IonHeader, IonToolbar],
  providers: [UnsavedForm],
})
export class BeatplanPage implements OnInit {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly offservice = inject(OfflineService);
  private readonly pickers = inject(Pickers);
  private readonly nav = inject(NavController);
  private readonly unsaved = inject(UnsavedForm);
  private readonly key = new SaveKey();

  protected readonly days = [
    ['MON', 'MONDAY'],
    ['TUE', 'TUESDAY'],
    ['WED', 'WEDNESDAY'],
    ['THU', 'THURSDAY'],
    ['FRI', 'FRIDAY'],
    ['SAT', 'SATURDAY'],
    ['SUN', 'SUNDAY'],
  ];
  protected plan = emptyPlan();
  /** Whether an existing plan is being changed. */
  protected modVal = false;
  protected saving = false;
  /** Both lists are undefined until they are loaded. */
  private listData?: BeatRow[];
  private users?: UserAccountRow[];

  ngOnInit(): void {
    void this.callList();
    void this.userData();
  }

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.plan, this.saving);
  }

  private begin(plan: Plan, isStored = false): void {
    this.plan = plan;
    this.modVal = isStored;
    this.unsaved.begin(plan);
  }

  private get live(): boolean {
    return this.user.live_offline === 'LIVE';
  }

  private plans = () => this.beatPlan<ListReply<BeatRow>>('', 'LIST');

  private callList = async (): Promise<void> => {
    const answer = this.live
      ? await answerOf(this.user, this.plans(), this.callList)
      : ((await this.storage.get<ListReply<BeatRow>>('BEATLIST')) ?? {});
    if (!answer) return;
    this.listData = answer.DATA ?? [];
    const now = this.modVal && this.listData.find(({ SNO }) => SNO === this.plan.sno);
    if (now) this.unsaved.renew(this.plan, storedPlan(now));
  };

  private beatPlan = <T>(data: string, mode: string, key = '') =>
    this.user.p_service<T>('beatPlan.php', filled({ data, mode }) + key);

  private userData = async (): Promise<void> => {
    const { varUsr: LLUSR, varComp: COMPNM } = this.user;
    const text = stamp() + filled({ LLUSR, COMPNM, mode: 'VIEW' });
    const answer = this.live
      ? await answerOf(this.user, this.user.p_service<ListReply<UserAccountRow>>('createUser.php', text), this.userData)
      : ((await this.storage.get<ListReply<UserAccountRow>>('BEATUSER')) ?? {});
    if (answer) this.users = answer.DATA ?? [];
  };

  // Filling in the form

  protected async modList(): Promise<void> {
    if (!this.listData) await this.callList();
    if (!this.listData) return;
    const row = (await this.pickers.row<{ data: BeatRow }>('BEATPLAN', this.listData))?.data;
    // The plan would replace what the user has typed, so ask first.
    if (!row || !(await agreesToLeave(this.user, this.mayBeLeft()))) return;
    this.begin(storedPlan(row), true);
    // Another manager may have changed the plan since the list was loaded.
    void this.callList();
  }

  protected async partylist(): Promise<void> {
    const picked = await this.pickers.party();
    if (picked?.name) this.plan.pname = picked.name;
  }

  protected async userlist(): Promise<void> {
    if (!this.users) await this.userData();
    if (!this.users) return;
    const picked = await this.pickers.account(this.users);
    if (picked?.COMPANY) this.plan.usr = picked.USR ?? '';
  }

  protected gridView(): void {
    void this.nav.navigateForward('/viewbeat');
  }

  // Saving

  protected save = async (): Promise<void> => {
    if (this.saving) return;
    this.saving = true;
    try {
      if (this.modVal && !(await this.catchUp())) return;
      if (this.modVal || this.live) await this.post();
      else await this.queue();
    } finally {
      this.saving = false;
    }
  };

  /** Loads the stored plan again before a save, because somebody else may have changed or deleted it. */
  private catchUp(): Promise<boolean> {
    const { plan } = this;
    return this.unsaved.catchUp(this.user, plan, {
      request: this.plans(),
      again: this.save,
      read: ({ DATA }) => DATA?.filter(({ SNO }) => SNO === plan.sno).map(storedPlan)[0] ?? isGone,
    });
  }

  private request(): BeatPlanRequest {
    const { pname, bname, day, usr, orderby, sno, visitday } = this.plan;
    return {
      party: pname,
      bname,
      day,
      usr,
      orderby,
      entusr: this.user.varUsr,
      ...(this.modVal && { sno }),
      ...(visitday !== undefined && visitday !== null && visitday !== '' && { visitday }),
    };
  }

  private async post(): Promise<void> {
    const { sno, day, usr, pname } = this.plan;
    const data = JSON.stringify(this.request());
    const key = this.key.pairFor(sno, day, usr, pname);
    const request = this.beatPlan<StatusReply>(data, this.modVal ? 'UPDATE' : 'SAVE', key);
    const answer = await answerToSave(this.user, request, this.save);
    if (!answer) return;
    if (answer.STATUS !== 'success') return this.user.showtoast(answer.MESSAGE ?? '');
    this.key.renew();
    this.user.showtoast(this.modVal ? 'Updated successfully' : 'Saved successfully');
    this.clrData();
    void this.callList();
  }

  /** Queues a new plan on the device. Changes are always sent to the server. */
  private async queue(): Promise<void> {
    // The server would refuse an incomplete plan, but only at the upload, when the user has long left the form.
    const { day, bname, pname, usr } = this.plan;
    if (!day) return refuse(this.user, ['day', 'Please select Day.']);
    if (!bname?.trim()) return refuse(this.user, ['bname', 'Please enter Beat Name.']);
    if (!pname?.trim()) return refuse(this.user, ['pname', 'Please select Party.']);
    if (!usr.trim()) return refuse(this.user, ['usr', 'Please select User.']);
    const plan = this.request();
    await this.offservice.updateList('vts_beatplan', list => [...list, plan]);
    this.user.showtoast('Saved successfully');
    this.clrData();
  }

  private clrData(): void {
    this.begin({ ...emptyPlan(), pname: '', bname: '' });
  }
}
