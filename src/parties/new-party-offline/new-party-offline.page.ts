import { NgTemplateOutlet } from '@angular/common';
import { Component, OnInit, viewChild } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { pairs } from '../../platform/form';
import { dialled } from '../../platform/phone';
import { passwordField } from '../../platform/prompts';
import { removeDuplicates } from '../../platform/rows';
import { PartySaveRequest } from '../../session/offline/entries';
import { joined, withChange } from '../../session/offline/party-changes';
import { isOf, rowOfRecord } from '../../session/party-row';
import { GentblRow } from '../../session/rows';
import { newKey } from '../../session/save-key';
import { confirmed } from '../../session/user/question';
import { formParts } from '../../shared/form/form-parts';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { partyNamed } from '../../shared/party/find-party';
import { formOfRecord, recordOfNew, writeBack } from '../../shared/party/party-record';
import { withWaiting } from '../../shared/partylist/party-picker/queued-party';
import { refuse } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { withHeld } from '../../shared/form/with-held';
import { PartyPage } from '../party-page';
import { ProjectFieldsComponent } from '../project-fields.component';
import { defaultSettings, formSettings, SettingRows } from './form-settings';
import { MachinesComponent } from './machines.component';
import { refusalOfChange, refusalOfNew } from './party-checks';
import { PartyAreaComponent } from './party-area.component';
import { PartyLocationComponent } from './party-location.component';
import { PeopleComponent } from './people.component';

/** The page on which a new party is visited right after it was saved, by edition. */
const visitPages: Record<string, string | undefined> = {
  DORVIK: '/checkin-offline',
  SUPERVISOR: '/checkin-offline',
  MARKETING: '/checkin-offline',
  COMPLAINT: '/complaint-in',
  PROJECT: '/checkinproject',
};

type KnownSettings = SettingRows & { branch: GentblRow[] };

/** The full form of a party. Saved parties wait on the device for their upload. */
@Component({
  selector: 'app-new-party-offline',
  templateUrl: './new-party-offline.page.html',
  styleUrl: './new-party-offline.page.scss',
  providers: [UnsavedForm],
  imports: [
    formParts,
    BottomBarComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonToolbar,
    MachinesComponent,
    NgTemplateOutlet,
    PartyAreaComponent,
    PartyLocationComponent,
    PeopleComponent,
    ProjectFieldsComponent,
  ],
})
export class NewPartyOfflinePage extends PartyPage implements OnInit {
  /** Whether the form has two columns: the party's own data, and beside them its people with the remarks below. */
  protected readonly columns = matchMedia('(min-width: 1300px)');
  protected readonly withHeld = withHeld;
  protected settings = defaultSettings;
  /** Whether the company's rules, which decide on the form's fields, are loaded. */
  protected settled = false;
  protected savefrom: '' | 'save' | 'savecheckin' = '';
  /** The correct password for tagging an attendance base, once the user has entered it. */
  protected pwdmatch = '';
  private readonly location = viewChild(PartyLocationComponent);

  /**
   * Whether the server has refused this new party. Its user can then correct it, since it exists only on this device.
   */
  private wasRefused = false;

  protected override get mayChange(): boolean {
    return super.mayChange || (this.isStored && this.wasRefused);
  }

  protected override async load(...party: Parameters<PartyPage['load']>): Promise<void> {
    await super.load(...party);
    const made = await this.waiting('partyFormData', party[0]);
    this.wasRefused = made?.STATUS === 'ERROR';
  }

  /** Whether the phone must be a mobile number. A stored party may have two numbers, or a landline. */
  protected get takesMobile(): boolean {
    return this.settings.validphone === 'Y' && !this.isStored;
  }

  private get isLive(): boolean {
    return this.user.live_offline !== 'OFFLINE';
  }

  // Opening

  async ngOnInit(): Promise<void> {
    void this.ctglist();
    await this.dash_party();
    await this.resume();
    void this.getstationstate();
    await this.readSettings();
  }

  protected override async ctglist(): Promise<void> {
    if (this.isLive) return super.ctglist();
    const rows = await this.offservice.getGentbl('WEBDEALER CTG');
    if (rows[0]?.ERROR) this.user.showtoast('Party Type List not Found.');
    else this.type = rows;
  }

  /** Offline, or if the server doesn't respond, the rules stored on the device apply. */
  private readonly readSettings = async (): Promise<void> => {
    const found = (this.isLive && (await this.askSettings())) || (await this.storedSettings());
    this.settled = true;
    this.settings = formSettings(found);
    const { allowed_partyphno } = this.settings;
    if (allowed_partyphno != null) this.user.allowed_partyphno = allowed_partyphno;
    this.setBranchRule(found.branch);
  };

  private async askSettings(): Promise<KnownSettings | undefined> {
    const answer = await answerOf(this.user, this.user.newparty_gen(), this.readSettings);
    if (answer?.status !== 'success') return undefined;
    const rows = answer as unknown as Record<string, GentblRow[] | undefined>;
    return {
      rules: rows['CHECKFORCOMPANY'] ?? [],
      password: rows['PASSWORD_FOR_ATTENDANCE'] ?? [],
      visible: rows['PARTYVISIBLEFORCOMPANY'] ?? [],
      branch: rows['DEFAULT_BRANCH'] ?? [],
    };
  }

  private async storedSettings(): Promise<KnownSettings> {
    const { offservice, user } = this;
    const of = async (type: string): Promise<GentblRow[]> =>
      this.isLive ? user.filter_gentbl(type) : (await offservice.getGentbl(type)).filter(({ ERROR }) => !ERROR);
    // Until the settings are downloaded, it isn't known whether tagging needs a password, so it isn't offered.
    const known = this.isLive ? user.gentbl_online_data.length : await user.storage.has('GENTBL');
    return {
      rules: await of('CHECK FOR COMPANY'),
      password: known ? await of('PASSWORD FOR ATTENDANCE') : [{}],
      visible: await of('PARTY VISIBLE ON/OFF'),
      branch: await of('DEFAULT BRANCH'),
    };
  }

  // Opening other pages

  protected back(): void {
    void this.user.navCtrl.navigateBack('/checkin-offline');
  }

  protected download_excel(event: Event): void {
    this.openSheet(event, []);
  }

  protected outgoing_call(): void {
    const { user, form } = this;
    if (!form.phone) return refuse(user, ['phone', 'Contact Number is missing.']);
    user
      .servicecall(pairs({ custNo: dialled(`${form.phone}`) }), user.callUrl)
      .subscribe({ error: () => user.internetchecker() });
  }

  // Filling in the form

  protected async smsGrp(action: 'LIST' | 'SAVE'): Promise<void> {
    if (action === 'SAVE') return void this.pickers.make('ADDPGRP');
    const groups = await this.groups();
    const picked = groups && (await this.pickers.row<{ GRP: string }>('PGRP', groups));
    if (picked) this.form.smsgrp = picked.GRP;
  }

  /** The SMS groups. Offline these are the groups in the downloaded settings, and all others that have parties. */
  private async groups(): Promise<Record<string, unknown>[] | undefined> {
    if (this.isLive) {
      const request = this.user.p_service<{ pgrp?: Record<string, unknown>[] }>(
        'pgrp_list.php',
        pairs({ MODE: 'LIST' }),
      );
      return (await answerToSave(this.user, request, () => this.smsGrp('LIST')))?.pgrp;
    }
    const known = (await this.offservice.getGentbl('SMS GROUP')).filter(({ ERROR }) => !ERROR);
    const { rows } = await this.master.read();
    const names = [...known.map(({ NAME }) => NAME), ...rows.map(({ PGRP }) => PGRP)].filter(Boolean);
    return removeDuplicates(names).map(GRP => {
      const { PRODISC: HEADING, PRODCONS: BHEAD } = known.find(({ NAME }) => NAME === GRP) ?? {};
      return { GRP, HEADING, BHEAD };
    });
  }

  /** Clears the other field, since a party has either a loan number or a CIF id. */
  protected type_loan_cif(typed: 'loan' | 'cifid'): void {
    this.form[typed === 'loan' ? 'cif_id' : 'loan_no'] = '';
  }

  // The attendance base

  /** "key" shows the button for the password, "box" the checkbox. Empty if the company's rule isn't known. */
  protected get attendTag(): '' | 'key' | 'box' {
    const { pwdattend, password_attend } = this.settings;
    if (pwdattend === 'N' || this.locked) return 'box';
    if (pwdattend !== 'Y' || !password_attend) return '';
    return this.pwdmatch === password_attend.toUpperCase() ? 'box' : 'key';
  }

  protected async attendpassword(): Promise<void> {
    const wanted = (this.settings.password_attend ?? '').toUpperCase();
    const alert = await this.user.alertCtrl.create({
      message: 'Please Enter Password to tag party with Attendance',
      inputs: [{ ...passwordField, name: 'pwd', placeholder: 'Enter Password' }],
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        {
          text: 'Okay',
          handler: ({ pwd }: { pwd: string }) => {
            this.pwdmatch = pwd.toUpperCase() === wanted ? wanted : '';
            if (!this.pwdmatch) this.user.showtoast('Password is incorrect.');
            return this.pwdmatch !== '';
          },
        },
      ],
      backdropDismiss: false,
    });
    await alert.present();
  }

  // Saving

  protected async click1(savefrom: 'save' | 'savecheckin'): Promise<void> {
    if (!this.stations.length) await this.getstationstate();
    const { user, form, settings, stations } = this;
    if (this.disable_save) return;
    this.savefrom = savefrom;
    const refusal = refusalOfNew(form, { app_type: user.app_type, settings, stations });
    if (refusal) return refuse(user, refusal);
    if (!(await this.placeIsSettled())) return;
    this.disable_save = true;
    const withoutPlace = settings.showlocation === 'N';
    const record = recordOfNew(form, { shape: 'QUEUE', newBy: user.varUsr, withoutPlace });
    try {
      const taken = await this.namesake(record.party);
      const advice = 'If this is another one, please add its town to the name.';
      const told = `There is a party ${taken} already. ${advice}`;
      // Waits until the save has enabled the fields again, since disabled ones can't be focused.
      if (taken) return void setTimeout(() => refuse(user, ['name', told], text => user.explain(text)));
      await this.offservice.updateList('partyFormData', list => [...list, { ...record, SAVE_KEY: newKey() }]);
    } finally {
      this.disable_save = false;
    }
    user.showtoast('Saved Successfully.');
    if (record['tag_baselocation'] === 'Y' && navigator.onLine) void this.session.reload();
    this.callpage();
    await this.goOn(`${record.party}`);
  }

  /** Asks before saving a party while its location is still being read, which can take some seconds on a phone. */
  private async placeIsSettled(): Promise<boolean> {
    if (!this.location()?.isReading) return true;
    const message = 'The location is still being read. Do you want to save without it?';
    return confirmed(this.user, { message, no: 'Wait', yes: 'Save' });
  }

  /** Looks for a known party with the same name. The server would take the new party for that one and discard it. */
  private async namesake(name?: string): Promise<string | null | undefined> {
    const { rows } = await withWaiting(await this.master.read(), this.user.storage);
    return partyNamed(rows, name)?.PARTY;
  }

  private async goOn(name: string): Promise<void> {
    const { user, savefrom } = this;
    if (this.calledfrom === 'CHECKIN') {
      user.varParty = name;
      user.backfrom = 'ADDPARTY';
      await user.navCtrl.navigateBack('/checkin-offline');
    } else if (savefrom === 'savecheckin') {
      user.varParty = name;
      const page = visitPages[user.app_type];
      if (page) await user.navCtrl.navigateRoot(page);
    }
  }

  protected async modify(): Promise<void> {
    const { user, form } = this;
    if (this.disable_save) return;
    const refusal = refusalOfChange(form, user.app_type);
    if (refusal) return refuse(user, refusal);
    if (!(await this.placeIsSettled())) return;
    this.disable_save = true;
    const change = this.changeOf(form);
    try {
      await this.keepChange(change);
      await this.changeMaster(change);
    } finally {
      this.disable_save = false;
    }
    user.showtoast('Updated Successfully.');
    writeBack(user.selected_party, formOfRecord(change));
    if (user.fix_party === 'N') this.callpage();
    else this.begin();
  }

  /**
   * Queues a change. For a new party that the server has refused, it corrects the queued party itself: the server
   * couldn't find the party to change.
   */
  private async keepChange(change: PartySaveRequest): Promise<void> {
    const { offservice, user } = this;
    const changes = await offservice.updateList('partyMODData', list => withChange(list, change));
    const isIt = isOf(rowOfRecord(change));
    const isRefused = (entry: PartySaveRequest): boolean => isIt(entry) && entry.STATUS === 'ERROR';
    if (!(await user.storage.get<PartySaveRequest[]>('partyFormData'))?.some(isRefused)) return;
    await offservice.updateList('partyFormData', list =>
      list.map(entry =>
        // The corrected party keeps its own save key, not the one of the change, since it is still the same record.
        isRefused(entry) ? { ...joined([entry, ...changes], change), SAVE_KEY: entry['SAVE_KEY'] } : entry,
      ),
    );
    await offservice.updateList('partyMODData', list => list.filter(entry => !isIt(entry)));
  }
}
