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

/** The short form of a party, which is saved on the service at once. */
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
  /** A typed phone goes out as a number, as the service knows it from here; a loaded one as it came. */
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
    // Who has put a stored landline back hasn't typed one.
    const { phone } = this.unsaved.filled as Partial<PartyForm>;
    this.typedPhone = !this.isStored || text !== String(phone ?? '');
  }

  // Saving

  /** What is sent: a typed phone as a number. Nothing where the form is refused. Stored, it may be of any kind. */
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
    // Who reads this may leave at once.
    user.showtoast('Saved successfully');
    if (this.calledfrom === 'CHECKIN' && this.isOpen) {
      // Other shops may have its phone.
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
      // It held what was changed without the service, too.
      if (waiting) {
        const isIt = isOf(rowOfRecord(record));
        await this.offservice.updateList('partyMODData', list => list.filter(held => !isIt(held)));
      }
      await this.changeMaster(record);
    } finally {
      this.disable_save = false;
    }
    writeBack(user.selected_party, formOfRecord(record));
    // The attendance has another base now, or none.
    if (record['tag_baselocation'] && navigator.onLine) void this.session.reload();
    user.showtoast('Updated successfully');
    if (user.fix_party === 'N') this.callpage();
    else this.begin();
    if (this.isOpen) await user.navCtrl.navigateRoot('/new-task-in');
  }

  /** A late answer must not lead away from what was opened meanwhile. */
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
