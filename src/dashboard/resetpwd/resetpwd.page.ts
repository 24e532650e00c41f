import { NgTemplateOutlet } from '@angular/common';
import { Component, DestroyRef, inject, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { filled } from '../../platform/form';
import { GentblRow, LoginRow, RememberedLogin, SaveReply, StatusReply, UserListRow } from '../../session/rows';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { BarComponent } from '../../shared/bar/bar.component';
import { companyUsers } from '../../shared/picker/company-users';
import { Pickers } from '../../shared/picker/pickers.service';
import { MayBeLeft } from '../../shared/form/leaving';
import { refuse, Refusal } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { userPicture } from '../../shared/photo/user-picture';
import { compress } from './picture';

type Segment = 'resetpwd' | 'editinfo' | 'changepwd';

/** Profile fields that were never filled may be stored as one of these texts. */
const given = (value: unknown): string => (['null', 'undefined'].includes(`${value}`) ? '' : `${value}`);
const isTaken = ({ STATUS }: StatusReply): boolean => !STATUS || STATUS.toLowerCase() === 'success';

/** Lets users change their profile, picture and password, and administrators also the passwords of others. */
@Component({
  selector: 'app-resetpwd',
  templateUrl: './resetpwd.page.html',
  styleUrl: './resetpwd.page.scss',
  imports: [formParts, BarComponent, IonContent, NgTemplateOutlet],
  providers: [UnsavedForm],
})
export class ResetpwdPage implements OnInit {
  protected readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly pickers = inject(Pickers);
  private readonly unsaved = inject(UnsavedForm);
  /** Checked before a picker opens, since its list may arrive after the user has left the page. */
  private readonly life = inject(DestroyRef);

  /** Whether the page was opened from the login page, by a user who has forgotten the password. */
  protected readonly forgotten = this.user.passwordopen === 'LOGIN';
  protected segment: Segment = 'resetpwd';
  protected username = '';
  protected newpwd = '';
  protected confpwd = '';
  protected readonly shown = { type: false, type1: false };
  protected disable_save = false;

  protected readonly profile = { designation: '', email: '', phone: '' };
  private mode_transport_amt = '';
  protected disable_save_info = false;

  protected compusers: UserListRow[] = [];
  protected skeletonscr = false;
  protected imgpath = '';
  protected uploading = false;

  protected readonly segments: [Segment, string][] = [
    ['resetpwd', 'Reset Password'],
    ['editinfo', 'Edit Info.'],
    ...(this.user.agent_dealer === 'ADMIN' ? [['changepwd', 'Change Password (Only for Admin*)'] as const] : []),
  ].map(([code, label]) => [code as Segment, label]);

  async ngOnInit(): Promise<void> {
    // Before the login, there is no profile to load.
    if (this.forgotten) return;
    void this.getusers();
    this.imgpath = await userPicture(this.storage, this.user.varUsr);
    const [login] = (await this.storage.get<LoginRow[]>('logininfo')) ?? [];
    for (const field of ['designation', 'email', 'phone'] as const) this.profile[field] = given(login?.[field] ?? '');
    this.unsaved.begin(this.profile);
    this.mode_transport_amt = given(login?.['user_travel_rate_km'] ?? '');
    await this.getrates();
  }

  mayBeLeft(): MayBeLeft {
    const { profile, newpwd, confpwd } = this;
    return this.unsaved.mayBeLeft({ ...profile, newpwd, confpwd }, this.disable_save || this.disable_save_info);
  }

  private readonly getrates = async (): Promise<void> => {
    const type = 'TRAVEL RATE';
    const [lists] = (await answerOf(this.user, this.user.selectdata_parameter('', type), this.getrates)) ?? [];
    const own = lists?.[type]?.find(({ PRODISC }: GentblRow) => PRODISC === `${this.user.user_travel_rate_km}`);
    if (own) this.mode_transport_amt = own.PRODISC ?? '';
  };

  private readonly getusers = async (): Promise<void> => {
    this.skeletonscr = true;
    const answer = await answerOf(this.user, companyUsers(this.user), this.getusers);
    this.skeletonscr = false;
    if (answer?.STATUS === 'success') this.compusers = answer.DATA ?? [];
    else if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? '');
  };

  protected save(): void {
    void (this.segment === 'editinfo' ? this.saveinfo() : this.savepwd());
  }

  // Passwords

  protected hideshow(field: 'type' | 'type1'): void {
    this.shown[field] = !this.shown[field];
  }

  protected async selusers(): Promise<void> {
    if (!this.compusers.length) await this.getusers();
    if (!this.compusers.length || this.life.destroyed) return;
    const picked = await this.pickers.oneUser(this.compusers);
    if (picked) this.username = picked.USR ?? '';
  }

  private refusal(): Refusal | undefined {
    if ((this.forgotten || this.segment === 'changepwd') && !this.username.trim()) {
      return ['username', 'Please Enter Username'];
    }
    if (!this.newpwd) return ['newpwd', 'Please Enter New Password'];
    // Phone keyboards add a blank after a suggested word, which nobody would type at the login.
    if (this.newpwd !== this.newpwd.trim()) return ['newpwd', 'A password can not begin or end with a space.'];
    if (!this.confpwd) return ['confpwd', 'Please Confirm Password'];
    // The login ignores upper and lower case, too.
    const same = this.newpwd.toUpperCase() === this.confpwd.toUpperCase();
    return same ? undefined : ['confpwd', 'Password Mismatch.'];
  }

  protected readonly savepwd = async (): Promise<void> => {
    if (this.disable_save) return;
    if (!this.forgotten && this.segment !== 'changepwd') this.username = this.user.varUsr;
    const refusal = this.refusal();
    if (refusal) return refuse(this.user, refusal);
    this.disable_save = true;
    const { username, newpwd, confpwd } = this;
    const [usernm, pwd] = [username.trim(), confpwd];
    const type = this.forgotten ? 'forgotpassword' : 'password';
    const request = this.user.changepwd(filled({ type, pwd, usernm, company: this.user.varCompany }));
    const answer = await answerToSave(this.user, request, this.savepwd);
    this.disable_save = false;
    if (!answer) return;
    if (answer.MESSAGE) this.user.showtoast(answer.MESSAGE);
    // On a slow connection, the user may already be typing the next password.
    if (this.username === username) this.username = '';
    if (this.newpwd === newpwd) this.newpwd = '';
    if (this.confpwd === confpwd) this.confpwd = '';
    if (isTaken(answer) && usernm === this.user.varUsr && type === 'password') await this.remember(pwd.toUpperCase());
  };

  /** Stores the new password on the device, since the app logs in with it by itself when it reloads the settings. */
  private async remember(pwdnew: string): Promise<void> {
    const [login] = (await this.storage.get<RememberedLogin[]>('login')) ?? [];
    if (login) await this.storage.set('login', [{ ...login, pwd: this.user.encrdr(pwdnew), pwdnew }]);
  }

  // The profile

  protected readonly saveinfo = async (): Promise<void> => {
    if (this.disable_save_info) return;
    this.disable_save_info = true;
    // A copy: whatever the user types while the request is running isn't saved yet.
    const sent = (await this.catchUp()) && { ...this.profile };
    const answer = sent && (await this.sendInfo(sent));
    this.disable_save_info = false;
    if (!answer) return;
    if (answer.MESSAGE) this.user.showtoast(answer.MESSAGE);
    if (!isTaken(answer)) return;
    this.unsaved.begin(sent);
    const [login, ...others] = (await this.storage.get<LoginRow[]>('logininfo')) ?? [];
    if (!login) return;
    const row = { ...login, ...sent, user_travel_rate_km: this.mode_transport_amt };
    await this.storage.set('logininfo', [row, ...others]);
  };

  /**
   * Loads phone and mail address again before a save, since administrators may have changed them. This is skipped if
   * the user has switched to another edition's company, since the user of that name there is somebody else.
   */
  private async catchUp(): Promise<boolean> {
    const { real_app_type, app_type, varUsr } = this.user;
    if (real_app_type === 'OPTION' && app_type !== 'OPTION') return true;
    return this.unsaved.catchUp(this.user, this.profile, {
      request: companyUsers(this.user),
      again: this.saveinfo,
      read: ({ DATA }) => {
        const row = DATA?.find(({ USR }) => USR === varUsr);
        return row ? { email: row.OTHREG ?? '', phone: row.PHONE ?? '' } : {};
      },
    });
  }

  private sendInfo(profile: typeof this.profile): Promise<StatusReply | undefined> {
    const { varUsr: usernm, varCompany: company } = this.user;
    const fields = { type: 'info', usernm, company, ...profile, mode_transport: this.mode_transport_amt };
    return answerToSave(this.user, this.user.changepwd(filled(fields)), this.saveinfo);
  }

  protected async onFileChoose(chooser: HTMLInputElement): Promise<void> {
    const file = chooser.files?.[0];
    // Without this, the browser would ignore a second choice of the same file.
    chooser.value = '';
    if (!file || this.uploading) return;
    const picture = await compress(file).catch(() => undefined);
    if (!picture) return this.user.showtoast('Please choose a picture.');
    await this.uploadImagetoServer(picture);
  }

  private async uploadImagetoServer(myfile: string): Promise<void> {
    const before = this.imgpath;
    this.imgpath = myfile;
    this.uploading = true;
    const request = this.user.servicecall<SaveReply>(
      this.user.getvarParam() + filled({ myfile }),
      `${this.user.image_server}uploadimagetoserver.php`,
    );
    const answer = await answerToSave(this.user, request, () => this.uploadImagetoServer(myfile));
    this.uploading = false;
    if (answer?.status) this.user.showtoast(answer.message ?? '');
    if (!answer || answer.status?.toLowerCase() === 'error') this.imgpath = before;
  }
}
