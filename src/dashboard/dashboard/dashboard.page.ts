import { Component, inject } from '@angular/core';
import type { ViewDidEnter, ViewWillLeave } from '@ionic/angular';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { getdtonly, gettmonlyAMPM } from '../../platform/dates';
import { onNewDay } from '../../platform/today';
import { toInitialCap } from '../../platform/text';
import { isShown } from '../../platform/windows';
import { OfflineService } from '../../session/offline/offline.service';
import { ReminderRow } from '../../session/rows';
import { Session } from '../../session/session.service';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { DayEnd } from '../../shared/attendance/day-end';
import { WorkingDay } from '../../shared/attendance/working-day';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { CurrentParty, openParties } from '../../shared/party/current-party';
import { LocateButtonComponent } from '../../shared/party/locate-button.component';
import { LogoComponent } from '../../shared/login/logo.component';
import { agreesToLogout } from '../../shared/login/logout-question';
import { PageCodes } from '../../shared/loading/page-codes.service';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { Overlays } from '../../shared/picker/overlays.service';
import { PartyPosition } from '../../shared/party/party-position';
import { ReminderLists } from '../../shared/reminders/reminder-lists';
import { noPicture, userPicture } from '../../shared/photo/user-picture';
import { MarkDay } from '../../shared/attendance/mark-day';
import { DayMarks } from './day-marks';
import { DayState } from './day-state';
import { PlaceCardComponent } from './place-card/place-card.component';
import { SearchComponent } from './search/search.component';
import { DashboardStart } from './start-up';
import { mayAddParty, Tile, tilesOf, titleOf } from './tiles';

/** The dashboard. It shows and marks the working day, and has a tile for each feature. */
@Component({
  selector: 'app-dashboard',
  templateUrl: './dashboard.page.html',
  styleUrl: './dashboard.page.scss',
  imports: [
    BottomBarComponent,
    IconButtonComponent,
    IconComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonToolbar,
    LocateButtonComponent,
    LogoComponent,
    NetworkBannerComponent,
    PlaceCardComponent,
    SearchComponent,
  ],
  providers: [
    PartyPosition,
    DayState,
    { provide: WorkingDay, useExisting: DayState },
    DayEnd,
    DayMarks,
    MarkDay,
    CurrentParty,
    DashboardStart,
  ],
})
export class DashboardPage implements ViewDidEnter, ViewWillLeave {
  protected readonly user = inject(UserService);
  protected readonly day = inject(DayState);
  protected readonly marks = inject(DayMarks);
  private readonly start = inject(DashboardStart);
  private readonly storage = inject(AppStorage);
  private readonly session = inject(Session);
  private readonly offservice = inject(OfflineService);
  private readonly overlays = inject(Overlays);
  private readonly codes = inject(PageCodes);
  private readonly nav = inject(NavController);
  private readonly reminders = new ReminderLists(this.user);

  protected showsearchbar = false;
  protected imgpath = noPicture;
  protected showdt = '';
  protected showtm = '';
  /** True from the tap on a tile until the page is left, so that a second tap doesn't open another page. */
  private clicked_page = false;

  constructor() {
    // The page may stay open overnight: on a new day it shows the new date and checks the working day again.
    onNewDay(() => isShown('dashboard') && void this.ionViewDidEnter());
  }

  async ionViewDidEnter(): Promise<void> {
    this.clicked_page = false;
    this.showdt = getdtonly(Date.now());
    this.showtm = gettmonlyAMPM(new Date());
    void this.start.enter();
    if (this.user.app_type === 'TASK') this.reminders.getAllReminders();
    this.imgpath = await userPicture(this.storage, this.user.varUsr);
  }

  ionViewWillLeave(): void {
    this.clicked_page = false;
  }

  // What the page shows

  protected get title(): string {
    return titleOf(this.user);
  }

  protected get userName(): string {
    return toInitialCap(this.user.varUsr);
  }

  protected get searches(): boolean {
    return ['COMPLAINT', 'MARKETING'].includes(this.user.app_type);
  }

  protected get tiles(): Tile[] {
    return tilesOf(this.user, this.user.filter_gentbl('DASHBOARD BUTTONS'));
  }

  /** The code of the highlighted tile: attendance until the day begins, check-out during a visit, else the first. */
  protected get nextStep(): string {
    if (this.user.app_type !== 'TASK' && this.day.attendancetime === 'MARK') return 'attendance';
    return openParties(this.user).length ? 'checkout' : this.tiles[0].code;
  }

  protected get mayAddParty(): boolean {
    return mayAddParty(this.user);
  }

  // What the user can do

  protected async open(code: string): Promise<void> {
    if (code === 'attendance') return this.marks.attendance();
    await this.callpg(code);
  }

  protected async callpg(code: string): Promise<void> {
    const { live_offline, app_type, complaint_allowed } = this.user;
    if (this.day.attendancetime === 'Wait..' && live_offline === 'OFFLINE') {
      if (this.day.startday_detail) return this.user.showtoast('Please wait for a moment..');
      return this.marks.leadToSync('Please Sync Data..');
    }
    const needsParties =
      (app_type === 'DORVIK' && live_offline === 'LIVE') || (app_type === 'COMPLAINT' && complaint_allowed === 'Y');
    if (needsParties && this.start.checkpartycall !== 'SUCCESS') {
      this.user.showtoast('Please wait for a moment..');
      return this.start.loadParties();
    }
    if (this.clicked_page) return;
    this.clicked_page = true;
    // If no page was opened, the tiles have to react to taps again.
    this.clicked_page = await this.codes.callpg(code).catch(() => false);
  }

  protected resetpwd(): void {
    void this.nav.navigateForward('/resetpwd');
  }

  protected async presentPopover(event: Event): Promise<void> {
    if ((await this.overlays.panel('DASHMENU', event)) !== 'REMINDERS') return;
    this.reminders.getAllReminders();
    const row = await this.overlays.modal<ReminderRow>('reminders', { lists: this.reminders });
    if (!row) return;
    this.user.chat_comp_id = { COMPLAINT_NO: row.PERIOD };
    await this.nav.navigateForward('/chat');
  }

  protected async logout(): Promise<void> {
    if (this.user.securelogin !== 'N') return;
    if (await agreesToLogout(this.user, this.offservice)) await this.session.logout();
  }
}
