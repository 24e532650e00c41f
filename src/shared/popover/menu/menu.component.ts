import { Component, inject, OnInit } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { settings } from '../../../platform/settings';
import { OfflineService } from '../../../session/offline/offline.service';
import { AppStorage } from '../../../session/storage';
import { toInitialCap } from '../../../platform/text';
import { Session } from '../../../session/session.service';
import { IconComponent } from '../../controls/icon.component';
import { agreesToLogout } from '../../login/logout-question';
import { Overlays } from '../../picker/overlays.service';
import { noPicture, userPicture } from '../../photo/user-picture';
import { Panel } from '../panel';
import { morePages } from './more-pages';

/** The main menu: the user, and everything that belongs to no single page. */
@Component({
  selector: 'app-menu-panel',
  templateUrl: './menu.component.html',
  styleUrl: './menu.component.scss',
  imports: [IconComponent],
})
export class MenuComponent extends Panel<'REMINDERS'> implements OnInit {
  private readonly session = inject(Session);
  private readonly overlays = inject(Overlays);
  private readonly nav = inject(NavController);
  private readonly storage = inject(AppStorage);
  private readonly offservice = inject(OfflineService);

  protected readonly settings = settings;
  protected readonly usr = toInitialCap(this.user.varUsr);
  protected readonly mayAddUsers = this.user.defusr === 'Y';
  protected imgpath = noPicture;
  /** The number of this user's records that wait for their upload. */
  protected waiting = 0;
  protected readonly more = morePages(this.user);
  protected unfolded = false;

  async ngOnInit(): Promise<void> {
    this.imgpath = await userPicture(this.storage, this.user.varUsr);
    this.waiting = await this.offservice.waiting();
  }

  protected open(page: string): void {
    this.close();
    void this.nav.navigateForward(`/${page}`);
  }

  protected dashboard(): void {
    this.close();
    void this.nav.navigateRoot('/dashboard');
  }

  /**
   * Shows or hides the further pages. On a phone, they unfold below the menu's edge, so they are scrolled into view.
   */
  protected unfold(button: HTMLElement): void {
    this.unfolded = !this.unfolded;
    if (this.unfolded) setTimeout(() => button.scrollIntoView({ behavior: 'smooth' }));
  }

  protected openMore({ route, prepare }: (typeof this.more)[number]): void {
    if (!prepare || prepare(this.user)) this.open(route);
  }

  /** Reloads the settings in the background, while the user goes on working. */
  protected reload(): void {
    this.close();
    void this.session.reload();
  }

  protected sync_data(): void {
    this.open('syncdata');
  }

  protected change_mode(): void {
    this.close();
    void this.nav.navigateRoot('/app-opt');
  }

  protected info_icon(): void {
    this.close();
    // The user may tap this before the menu has fully opened.
    void this.overlays.inTurn(() => this.overlays.panel('INFO'));
  }

  protected async logout(): Promise<void> {
    if (!(await agreesToLogout(this.user, this.offservice))) return;
    this.close();
    await this.session.logout();
  }
}
