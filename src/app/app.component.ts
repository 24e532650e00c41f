import { Location } from '@angular/common';
import { Component, inject } from '@angular/core';
import { NavigationCancel, NavigationEnd, NavigationError, Router } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { filter, take } from 'rxjs';
import { modals } from '../pages';
import { deviceKind, hideSplash, onWidthChange, showStatusBar } from '../platform/device';
import { idle } from '../platform/idle';
import { keepPopoversInside } from '../platform/popovers';
import { currentPosition } from '../platform/position';
import { askBeforeUnload, onFile, restart } from '../platform/windows';
import { AppStorage } from '../session/storage';
import { PartyMaster } from '../session/party-master';
import { Session } from '../session/session.service';
import { bottomBar } from '../session/user/feedback';
import { UserService } from '../session/user/user.service';
import { AfterLogin } from '../shared/login/after-login';
import { closeAll } from './close-overlay.guard';
import { PageStack } from '../shared/form/page-stack';
import { guardFirstEntry } from './first-entry';
import { offerFile } from './offer-file';
import { tellMissingFiles } from './missing-files';
import { PageLineComponent } from './page-line.component';
import { keepAllFiles, startWorker } from './offline-app';
import { preferWanted } from './routes';

/** The code by which the bottom bar knows a page, or the page's name if it isn't on the bar. */
function codeOf(address: string): string {
  const [page] = address.split(/[?#]/);
  return Object.keys(bottomBar).find(code => bottomBar[code] === page) ?? page.slice(1);
}

/** Pages that open from links in messages, also on customers' phones. There the app doesn't ask for the position. */
const ofLinks = /^\/(urlchat|fdk)/;
/** Pages that open without a login. */
const beforeLogin = /^\/(login|urlchat|fdk)/;

@Component({
  selector: 'app-root',
  imports: [IonApp, IonRouterOutlet, PageLineComponent],
  template: `<ion-app [attr.data-edition]="user.app_type"
    ><ion-router-outlet (stackDidChange)="endStart()" /><app-page-line
  /></ion-app>`,
})
export class AppComponent {
  protected readonly user = inject(UserService);
  private readonly session = inject(Session);
  private readonly storage = inject(AppStorage);
  private readonly master = inject(PartyMaster);

  constructor() {
    this.initializeApp();
    // This user was logged out in another tab, maybe by another login. Their data is still in memory here, so restart.
    this.storage.taken.pipe(take(1)).subscribe(() => restart(new URL('login', document.baseURI)));
    this.session.ended.subscribe(closeAll);
    const router = inject(Router);
    guardFirstEntry(router);
    preferWanted(router);
    tellMissingFiles(router, this.user);
    const afterLogin = inject(AfterLogin);
    const [stack, location] = [inject(PageStack), inject(Location)];
    askBeforeUnload(() => stack.holdsUnsaved);
    onFile(file => offerFile(this.user, file));
    const { events } = router;
    // The bottom bar marks the page that is shown after a navigation, even if that was cancelled.
    events
      .pipe(filter(event => [NavigationEnd, NavigationCancel, NavigationError].some(kind => event instanceof kind)))
      .subscribe(() => (this.user.selectedpage = codeOf(router.url)));
    events.pipe(filter(event => event instanceof NavigationEnd)).subscribe(({ urlAfterRedirects }) => {
      this.user.changePage(stack.urls.map(url => location.prepareExternalUrl(url)));
      this.user.checkClock();
      if (!beforeLogin.test(urlAfterRedirects)) void afterLogin.begin();
    });
    // Asks for the position once here, so that the permission is settled before a visit needs it.
    events
      .pipe(
        filter(event => event instanceof NavigationEnd && !ofLinks.test(event.urlAfterRedirects)),
        take(1),
      )
      .subscribe(() => void currentPosition().catch(() => undefined));
    events
      .pipe(
        filter(event => event instanceof NavigationEnd && !beforeLogin.test(event.urlAfterRedirects)),
        take(1),
      )
      .subscribe(() => {
        void keepAllFiles();
        // Reads the parties while the user looks at the first page, so that their picker opens at once later.
        setTimeout(() => void this.master.read(), 1000);
        // Loads the popover in advance: a panel that loads late is placed wrongly, and can't open without a network.
        void idle()
          .then(modals.popover)
          .catch(() => undefined);
      });
  }

  /** Removes the start screen once the first page is drawn. */
  protected endStart(): void {
    document.getElementById('start')?.remove();
  }

  private initializeApp(): void {
    this.session.setLayout();
    onWidthChange(() => this.session.setLayout());
    keepPopoversInside();
    void showStatusBar();
    void hideSplash();
    this.storage.set('platform_type', deviceKind()).catch(() => undefined);
    startWorker();
  }
}
