import { Component, OnInit } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { pairs } from '../../platform/form';
import { tenDigits } from '../../platform/phone';
import { isShown } from '../../platform/windows';
import { PartySaveRequest } from '../../session/offline/entries';
import { joined } from '../../session/offline/party-changes';
import { isOf, rowOfRecord, withParty } from '../../session/party-row';
import { PartyRow, SaveReply, StatusReply } from '../../session/rows';
import { formParts } from '../../shared/form/form-parts';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { LoadingComponent } from '../../shared/loading/loading.component';
import { formOfRecord, PartyForm, recordOfNew, writeBack } from '../../shared/party/party-record';
import { refuse } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { PartyPage } from '../party-page';
import { refusalOfProject } from '../project-checks';
import { ProjectFieldsComponent } from '../project-fields.component';

type PartyReply = StatusReply & SaveReply & { DATA?: PartyRow[] };

/** The short form of a party, which is saved on the server immediately. */
@Component({
  selector: 'app-newparty',
  templateUrl: './newparty.page.html',
  styleUrl: './newparty.page.scss',
  providers: [UnsavedForm],
  imports: [formParts, IonButtons, IonContent, IonHeader, IonToolbar, LoadingComponent, ProjectFieldsComponent],
})
export class NewpartyPage extends PartyPage implements OnInit {
  protected allowed_partyphno = 'N';
  protected showremark = 'Y';
  protected showlocation = 'Y';
  private user_list: object[] = [];
  /**
   * Whether the user has typed the phone number. The server expects a typed one as a number, and a loaded one
   * unchanged.
   */
  private typedPhone = false;

  async ngOnInit(): Promise<void> {
    this.readSettings();
    void this.listPgrp();
    if (this.user.app_type === 'PROJECT') void this.ctglist();
    if (this.calledfrom === 'CHECKIN') this.unsaved.fill(this.form, { phone: tenDigits(this.user.new_number) });
    await this.dash_party();
    await this.resume();
    this.setBranchRule(this.user.filter_gentbl('DEFAULT BRANCH'));
    await this.getstationstate();
  }

  private readSettings(): void {
    for (const { NAME, PRODISC } of this.user.filter_gentbl('CHECK FOR COMPANY')) {
      if (NAME === 'NEW PARTY WITH PHNO') this.allowed_partyphno = PRODISC ?? '';
    }
    for (const { NAME, PRODISC } of this.user.filter_gentbl('PARTY VISIBLE ON/OFF')) {
      if (NAME === 'REMARK') this.showremark = PRODISC ?? '';
      if (NAME === 'LOCATION') this.showlocation = PRODISC ?? '';
    }
  }

  private readonly listPgrp = async (): Promise<void> => {
    const request = this.user.p_service<{ pgrp?: object[]; USER_LIST?: object[] }>(
      'pgrp_list.php',
      pairs({ MODE: 'LIST' }),
    );
    const answer = await answerOf(this.user, request, this.listPgrp);
    if (answer?.pgrp !== undefined) this.user_list = answer.USER_LIST ?? [];
  };

  protected backpop(): void {
    void this.user.navCtrl.pop();
  }

  protected download_excel(event: Event): void {
    this.openSheet(event, this.user_list);
  }

  protected typePhone(text: string): void {
    this.form.phone = text;
    // Restoring the stored number doesn't count as typing, since it may be a landline.
    const { phone } = this.unsaved.filled as Partial<PartyForm>;
    this.typedPhone = !this.isStored || text !== String(phone ?? '');
  }

  // Saving

  /** The values to send, or undefined if the form is refused. A stored phone number may have any length. */
  private checked(): typeof this.form | undefined {
    const { form, typedPhone, user } = this;
    const text = String(form.phone ?? '').trim();
    const phone = typedPhone && text ? Number(text) : text;
    const unfit = !this.isStored && user.app_type === 'PROJECT' && refusalOfProject(form);
    const checksPhone = text && (typedPhone || !this.isStored);
    if (!form.name) refuse(user, ['name', 'Project / Department Name is missing']);
    else if (unfit) refuse(user, unfit);
    else if (checksPhone && String(phone).length !== 10) refuse(user, ['phone', 'Please Enter Correct Number']);
    else return { ...form, phone: form.phone === undefined ? undefined : phone };
    return undefined;
  }

  private async send(
    script: string,
    record: PartySaveRequest,
    own: object,
    again: () => unknown,
  ): Promise<PartyReply | undefined> {
    const { SUBTYPE_ALLOWED: subtype_allowed } = this.user;
    const key = this.key.pairFor(record.party);
    const body = pairs({ data: JSON.stringify(record), ...own, subtype_allowed }) + key;
    this.disable_save = true;
    const overlay = this.user.showLoading();
    const answer = await answerToSave(this.user, this.user.p_service<PartyReply>(script, body), again);
    await this.user.dismiss(await overlay);
    if (answer?.STATUS === 'success') return answer;
    this.disable_save = false;
    if (answer) this.user.showtoast(answer.message ?? answer.MESSAGE ?? '');
    return undefined;
  }

  protected async click1(): Promise<void> {
    const { user } = this;
    const form = this.disable_save ? undefined : this.checked();
    if (!form) return;
    const record = recordOfNew(
      { ...form, phone: form.phone ?? '', remark: form.remark ?? '' },
      { shape: 'ONLINE', newBy: user.varUsr, withoutPlace: this.showlocation === 'N' },
    );
    const own = { ALLOW_YN: this.allowed_partyphno, app_type: user.app_type };
    const answer = await this.send('acsmaster_wbdlr.php', record, own, () => this.click1());
    if (!answer) return;
    const row = answer.DATA?.[0];
    if (row) await this.keepInMaster(rows => withParty(rows, row));
    this.begin();
    // Shown only after `begin`, since the user may leave the page as soon as this message appears.
    user.showtoast('Saved successfully');
    if (this.calledfrom === 'CHECKIN' && this.isOpen) {
      // The next page gets the party's name, since other parties may have the same phone number.
      user.varParty = row?.PARTY ?? record.party ?? '';
      user.backfrom = 'ADDPARTY';
      await user.navCtrl.navigateBack('/checkin');
    }
    this.callpage();
  }

  protected async modify(): Promise<void> {
    const { user } = this;
    const form = this.disable_save ? undefined : this.checked();
    if (!form) return;
    this.disable_save = true;
    const waiting = await user.storage.get<PartySaveRequest[]>('partyMODData');
    const record = joined(waiting ?? [], this.changeOf(form));
    if (!(await this.send('acs_modification.php', record, {}, () => this.modify()))) return;
    try {
      // The saved record also contained the changes that were queued offline, so they leave the queue.
      if (waiting) {
        const isIt = isOf(rowOfRecord(record));
        await this.offservice.updateList('partyMODData', list => list.filter(held => !isIt(held)));
      }
      await this.changeMaster(record);
    } finally {
      this.disable_save = false;
    }
    writeBack(user.selected_party, formOfRecord(record));
    // The attendance base was changed or removed, so the session's data is reloaded.
    if (record['tag_baselocation'] && navigator.onLine) void this.session.reload();
    user.showtoast('Updated successfully');
    if (user.fix_party === 'N') this.callpage();
    else this.begin();
    if (this.isOpen) await user.navCtrl.navigateRoot('/new-task-in');
  }

  /** Whether this page is still open. A late response must not navigate away from another page. */
  private get isOpen(): boolean {
    return isShown('newparty');
  }

  protected override callpage(): void {
    this.typedPhone = false;
    super.callpage();
  }

  protected override async load(...party: Parameters<PartyPage['load']>): Promise<void> {
    await super.load(...party);
    this.typedPhone = false;
  }
}
