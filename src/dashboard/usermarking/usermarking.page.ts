import { Component, inject, OnInit, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { filled } from '../../platform/form';
import { postForm } from '../../platform/windows';
import { StatusReply } from '../../session/rows';
import { MappedUser, MappingReply, MappingRow, MarkedUserRow } from '../../session/rows/dashboard';
import { UserService } from '../../session/user/user.service';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { BarComponent } from '../../shared/bar/bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { agreesToLeave, MayBeLeft } from '../../shared/form/leaving';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { MappingComponent } from './mapping/mapping.component';
import { MarkTableComponent } from './mark-table/mark-table.component';
import { cellsOf, savedMarks, ticked, withCells, withUsers } from './marks';

/** Lets administrators choose who leads whom, and where each user gets notices. */
@Component({
  selector: 'app-usermarking',
  templateUrl: './usermarking.page.html',
  styleUrl: './usermarking.page.scss',
  imports: [
    BarComponent,
    FormsModule,
    IconButtonComponent,
    IconComponent,
    IonContent,
    MappingComponent,
    MarkTableComponent,
    NetworkBannerComponent,
  ],
  providers: [UnsavedForm],
})
export class UsermarkingPage implements OnInit {
  protected readonly user = inject(UserService);
  private readonly unsaved = inject(UnsavedForm);
  private readonly mapping = viewChild(MappingComponent);
  protected readonly allowed = this.user.agent_dealer === 'ADMIN';

  protected segment: 'subadmin' | 'user' = 'subadmin';
  protected rows: MarkedUserRow[] = [];
  protected mapped: MappingRow[] = [];
  /** Whether the table of the mapped users is shown in place of the form. */
  protected showgrid = false;
  /** The sub-admin whose users are being edited. */
  protected edited?: MappingRow & { USERS_NEW: MappedUser[] };
  protected skeleton = false;
  protected busy = false;
  private asks = 0;

  ngOnInit(): void {
    if (this.allowed) this.load();
  }

  private load(): void {
    void this.subadmin_usr();
    void this.mappedlist();
  }

  mayBeLeft(): MayBeLeft {
    const mapping = this.mapping();
    if (!this.removesUsers && !mapping?.isEntered) return this.unsaved.mayBeLeft(cellsOf(this.rows), this.busy);
    return this.busy || mapping?.busy ? false : 'ask';
  }
  private readonly agrees = (): Promise<boolean> => agreesToLeave(this.user, this.mayBeLeft());

  protected async choose(segment: 'subadmin' | 'user'): Promise<void> {
    if (segment === this.segment || !(await this.agrees())) return;
    this.segment = segment;
    if (segment === 'subadmin') return;
    // The user has discarded these changes, so they must not be saved later.
    if (this.mayBeLeft() !== true) this.show([]);
    // Loads the users again, so that those who were marked just now can be picked here.
    this.load();
  }

  /** Shows a loaded list, together with the changes that the user made before it arrived. */
  private show(rows: MarkedUserRow[]): void {
    const cells = cellsOf(this.rows);
    this.unsaved.renew(cells, cellsOf(rows));
    this.rows = withCells(rows, cells);
    this.unsaved.begin(cellsOf(rows));
  }

  private list() {
    const { varCompany: company, app_type } = this.user;
    return this.user.subadmin<StatusReply & { DATA?: MarkedUserRow[] }>(filled({ type: 'VIEW', company, app_type }));
  }

  private readonly subadmin_usr = async (): Promise<void> => {
    const ask = ++this.asks;
    this.skeleton = true;
    const answer = await answerOf(this.user, this.list(), this.subadmin_usr);
    // An earlier request was answered late. Its list may lack the last save.
    if (ask !== this.asks) return;
    this.skeleton = false;
    if (answer?.STATUS === 'success') this.show(answer.DATA ?? []);
    else if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? '');
  };

  protected readonly everybody = async (): Promise<MarkedUserRow[]> => {
    if (!this.rows.length) await this.subadmin_usr();
    return this.rows;
  };

  protected readonly mappedlist = async (): Promise<void> => {
    const request = this.user.subadmin<MappingReply>(filled({ type: 'VIEW_MAPPING' }));
    const answer = await answerOf(this.user, request, this.mappedlist);
    if (answer?.STATUS === 'success') this.showMapping(answer.MAPPED_USER || []);
    else if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? '');
  };

  private showMapping(rows: MappingRow[]): void {
    this.mapped = rows.map(withUsers);
    // Colleagues may have changed the mapping, so the open row is updated, unless the user is removing users from it.
    const { edited } = this;
    if (!edited || this.removesUsers) return;
    this.edit(rows.find(({ NAME }) => NAME === edited.NAME) ?? { NAME: edited.NAME, PRODISC: '' });
  }

  protected readonly savesubamdin = async (): Promise<void> => {
    if (this.busy) return;
    this.busy = true;
    const loading = await this.user.showLoading_msg('Please Wait..');
    // A copy: whatever the user types while the request is running isn't saved yet.
    const sent = (await this.catchUp()) && cellsOf(this.rows);
    const answer = sent && (await this.sendMarks());
    await this.user.dismiss(loading);
    this.busy = false;
    if (!answer || !answer.STATUS) return;
    if (answer.STATUS !== 'success') return this.user.showtoast(answer.MESSAGE ?? '');
    this.user.showtoast('Saved Successfully.');
    this.unsaved.begin(sent);
    // If a phone was changed, the server may have changed the WhatsApp number with it, so the list is loaded again.
    void this.subadmin_usr();
  };

  /** A save sends the whole list, so this first adds what others have changed in it meanwhile. */
  private async catchUp(): Promise<boolean> {
    const cells = cellsOf(this.rows);
    let stored = this.rows;
    const isFresh = await this.unsaved.catchUp(this.user, cells, {
      request: this.list(),
      again: this.savesubamdin,
      read: ({ DATA = [] }) => cellsOf((stored = DATA)),
    });
    if (isFresh) this.rows = savedMarks(withCells(stored, cells));
    return isFresh;
  }

  private sendMarks(): Promise<StatusReply | undefined> {
    const fields = { type: 'SAVE_SUBADMIN', data: JSON.stringify(this.rows), company: this.user.varCompany };
    return answerToSave(this.user, this.user.subadmin<StatusReply>(filled(fields)), this.savesubamdin);
  }

  // The users of one sub-admin

  private get removesUsers(): boolean {
    return !!this.edited?.USERS_NEW.some(({ MARKUSERTF }) => !MARKUSERTF);
  }

  protected async toggleGrid(): Promise<void> {
    if (await this.agrees()) this.showgrid = !this.showgrid;
  }

  protected edit(row: MappingRow): void {
    this.edited = withUsers(row);
  }

  closesByBack(): boolean {
    if (this.edited) void this.closeEdited();
    return !!this.edited;
  }

  protected async closeEdited(): Promise<void> {
    if (await this.agrees()) this.edited = undefined;
  }

  protected readonly modifyuser = async (): Promise<void> => {
    if (!this.edited || this.busy) return;
    this.busy = true;
    const { edited } = this;
    const users = ticked(edited.USERS_NEW);
    const request = this.user.removeuser(filled({ subadmin: edited.NAME, users: JSON.stringify(users) }));
    const answer = await answerToSave(this.user, request, this.modifyuser);
    this.busy = false;
    if (!answer) return;
    this.user.showtoast(answer.message ?? '');
    if (answer.status !== 'SUCCESS') return;
    edited.USERS_NEW = users.filter(({ MARKUSERYN }) => MARKUSERYN === 'Y');
    await this.mappedlist();
  };

  // Reports

  protected callPdf(): void {
    const { varCompany, varCompAdd1, varCompAdd2, varCompAdd3 } = this.user;
    this.user.userMarPdf({
      data: JSON.stringify(this.mapped),
      topheader: varCompany,
      subheader1: [varCompAdd1, varCompAdd2, varCompAdd3].filter(Boolean).join(''),
      subheader2: 'User wise Marking',
    });
  }

  /** Posted, since a link would leave the company's connection in the browser's history. */
  protected downloadexcel(): void {
    const common = Object.fromEntries(new URLSearchParams(this.user.getvarParam()));
    postForm(`${this.user.main_varUrl}gen_excel/user_detail.php`, { ...common, company: this.user.varComp });
  }
}
