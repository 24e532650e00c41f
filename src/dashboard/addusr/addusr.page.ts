import { Component, DestroyRef, inject, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { getFormatDt } from '../../platform/dates';
import { base64, filled, stamp } from '../../platform/form';
import { StatusReply } from '../../session/rows';
import { CompanyConnectionRow, OtpReply, UserAccountRow } from '../../session/rows/dashboard';
import { SaveKey } from '../../session/save-key';
import { emptiesForm } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { BarComponent } from '../../shared/bar/bar.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { Overlays } from '../../shared/picker/overlays.service';
import { Pickers } from '../../shared/picker/pickers.service';
import { agreesToLeave, MayBeLeft } from '../../shared/form/leaving';
import { forgive, refuse } from '../../shared/form/refuse';
import { isGone, UnsavedForm } from '../../shared/form/unsaved-form';
import { accountData, AccountForm, accountOf, accountRefusal, emptyAccount } from './account-form';

type Mode = 'SENDOTP' | 'COMPANY' | 'VIEW' | 'SAVE' | 'MODIFY';

/** Creates and changes the user accounts of companies, for the users who manage them. */
@Component({
  selector: 'app-addusr',
  templateUrl: './addusr.page.html',
  styleUrl: './addusr.page.scss',
  imports: [formParts, BarComponent, IonContent, NetworkBannerComponent],
  providers: [UnsavedForm],
})
export class AddusrPage implements OnInit {
  protected readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly pickers = inject(Pickers);
  private readonly unsaved = inject(UnsavedForm);
  private readonly key = new SaveKey();
  /** Checked before a picker opens, since its list may arrive after the user has left the page. */
  private readonly life = inject(DestroyRef);

  protected readonly allowed = this.user.defusr === 'Y';
  /** True until the user has entered the one-time password, if the company requires one. */
  protected hideform = this.user.otpyn === 'Y';
  private companies: CompanyConnectionRow[] = [];
  protected company = '';
  private compConnStr = '';
  private compUsr = '';
  protected account = emptyAccount();
  /** The name of the account that is being changed; empty while a new one is created. */
  private listed = '';
  protected busy = false;

  protected readonly dates = [
    ['activedt', 'Active Date'],
    ['expdt', 'Expiry Date'],
  ] as const;
  protected readonly roles = ['AGENT', 'DEALER', 'ADMIN'];
  protected readonly ticks = [
    ['activeyn', 'Active'],
    ['allparty', 'Allow All Party'],
    ['alwgps', "Don't Consider GPS"],
    ['gpsallowed', 'GPS must to Save'],
  ] as const;

  ngOnInit(): void {
    this.show(emptyAccount());
    if (this.allowed) void (this.hideform ? this.callOtp() : this.compList());
  }

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.account, this.busy);
  }
  private readonly agrees = (): Promise<boolean> => agreesToLeave(this.user, this.mayBeLeft());

  private ask<T>(body: string) {
    return this.user.servicecall<T>(body, `${this.user.varUrl}createUser.php`);
  }

  // The one-time password

  protected readonly callOtp = async (): Promise<void> => {
    const { varUsr: LLUSR, otpmobileno: phone } = this.user;
    const body = this.user.varParam + filled({ LLUSR, COMPNM: this.company, mode: 'SENDOTP', phone });
    const answer = await answerOf(this.user, this.ask<OtpReply>(body), this.callOtp);
    if (answer?.STATUS === 'success') await this.alertCall(`${answer.OTP}`);
    else if (answer) this.user.showtoast(answer.MESSAGE ?? '');
  };

  private async alertCall(otpno: string): Promise<void> {
    const alert = await this.user.alertCtrl.create({
      message: 'Enter OTP',
      inputs: [
        {
          name: 'otp',
          type: 'password',
          placeholder: 'Password',
          attributes: { inputmode: 'numeric', autocomplete: 'one-time-code' },
        },
      ],
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Ok', role: 'ok' },
      ],
    });
    await alert.present();
    const { role, data } = await alert.onDidDismiss<{ values?: { otp?: string } }>();
    if (role !== 'ok') return;
    if (data?.values?.otp !== otpno) return this.user.showtoast('Invalid OTP');
    this.hideform = false;
    await this.compList();
  }

  // The company

  private readonly compList = async (): Promise<void> => {
    const body = this.user.getvarParam() + filled({ LLUSR: this.user.varUsr, mode: 'COMPANY' });
    const request = this.ask<StatusReply & { DATA?: CompanyConnectionRow[] }>(body);
    const answer = await answerOf(this.user, request, this.compList);
    if (answer && !answer.DATA?.length) this.user.showtoast(answer.MESSAGE ?? '');
    if (!answer?.DATA?.length) return;
    this.companies = answer.DATA;
    if (!this.life.destroyed) await this.companyList();
  };

  protected async companyList(): Promise<void> {
    if (!this.companies.length) return this.compList();
    const picked = await this.pickers.company(this.companies);
    if (!picked?.USR) return;
    // The shown account belongs to the previous company. Saved in this one, it would overwrite a user of the same name.
    if (this.btndisble && picked.USR !== this.company) {
      if (!(await this.agrees())) return;
      this.show(emptyAccount());
    }
    this.company = picked.USR;
    this.compConnStr = base64(picked.CONNSTR);
    this.compUsr = base64(picked.CONNUSR);
  }

  /** The parameters that each request has in common, with the chosen company's connection instead of the user's own. */
  private ofCompany(mode: Mode): string {
    const connection = { CNSTR: this.compConnStr, USR: this.compUsr, IMGPATH: '', bgrp: '' };
    return filled(connection) + stamp() + filled({ LLUSR: this.user.varUsr, COMPNM: this.company, mode });
  }

  // The accounts

  private list() {
    return this.ask<StatusReply & { DATA?: UserAccountRow[] }>(this.ofCompany('VIEW'));
  }

  protected readonly srch = async (): Promise<void> => {
    if (!this.company) return refuse(this.user, ['company', 'Select Company']);
    const { company } = this;
    const answer = await answerOf(this.user, this.list(), this.srch);
    // If the user has chosen another company since, an account from this list would overwrite its user of that name.
    if (!answer?.DATA?.length || company !== this.company || this.life.destroyed) return;
    const picked = await this.pickers.account(answer.DATA);
    if (!picked?.COMPANY || !(await this.agrees())) return;
    this.show(accountOf(picked), picked.USR ?? '');
  };

  private show(account: AccountForm, listed = ''): void {
    forgive();
    this.account = account;
    this.unsaved.begin(account);
    this.key.renew();
    this.listed = listed;
  }

  protected get btndisble(): boolean {
    return !!this.listed;
  }

  protected async openCalendar(field: 'activedt' | 'expdt'): Promise<void> {
    const from = field === 'activedt' ? getFormatDt(Date.now()) : this.user.startdate;
    const value = this.account[field] ? getFormatDt(this.account[field]) : undefined;
    const day = await this.overlays.modal<string>('calendar', { option: { from, to: this.user.enddate, value } });
    if (day) this.account[field] = day;
  }

  protected readonly save = async (): Promise<void> => {
    if (this.busy) return;
    const refusal = accountRefusal(this.company, this.account);
    if (refusal) return refuse(this.user, refusal);
    this.busy = true;
    const mode = this.btndisble ? 'MODIFY' : 'SAVE';
    const answer = mode === 'SAVE' || (await this.catchUp()) ? await this.send(mode) : undefined;
    this.busy = false;
    if (!answer) return;
    if (answer.STATUS !== 'success') return this.user.showtoast(answer.MESSAGE ?? '');
    this.user.showtoast(mode === 'SAVE' ? 'User Created Successfully' : 'User updated Successfully');
    this.show(emptyAccount());
  };

  /** Loads the account again before it is saved: somebody else may have closed it or changed its rights. */
  private catchUp(): Promise<boolean> {
    return this.unsaved.catchUp(this.user, this.account, {
      request: this.list(),
      again: this.save,
      read: ({ DATA }) => {
        const row = DATA?.find(({ USR }) => USR === this.listed);
        return row ? accountOf(row) : isGone;
      },
    });
  }

  private send(mode: 'SAVE' | 'MODIFY'): Promise<StatusReply | undefined> {
    const data = JSON.stringify(accountData(this.company, this.user.varUsr, this.account));
    const body = this.ofCompany(mode) + filled({ data }) + this.key.pair;
    return answerToSave(this.user, this.ask<StatusReply>(body), this.save);
  }

  protected async refreshData(): Promise<void> {
    if (this.busy) return;
    if (!this.unsaved.isEntered(this.account) || (await emptiesForm(this.user))) this.show(emptyAccount());
  }
}
