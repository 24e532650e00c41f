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

/** The bottom bar's code of a page, or its own name. */
function codeOf(address: string): string {
  const [page] = address.split(/[?#]/);
  return Object.keys(bottomBar).find(code => bottomBar[code] === page) ?? page.slice(1);
}

/** The pages of links in messages. A customer's phone lends them nothing but its screen. */
const ofLinks = /^\/(urlchat|fdk)/;
/** The pages that know no user. */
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
    // All that this tab knows belongs to a user who has left, so it starts anew.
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
    // The bottom bar marks the shown page, however its user came there, and where he stayed after all.
    events
      .pipe(filter(event => [NavigationEnd, NavigationCancel, NavigationError].some(kind => event instanceof kind)))
      .subscribe(() => (this.user.selectedpage = codeOf(router.url)));
    events.pipe(filter(event => event instanceof NavigationEnd)).subscribe(({ urlAfterRedirects }) => {
      this.user.changePage(stack.urls.map(url => location.prepareExternalUrl(url)));
      this.user.checkClock();
      if (!beforeLogin.test(urlAfterRedirects)) void afterLogin.begin();
    });
    // Asked once here, so that the permission is settled before a visit needs the position.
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
        // The parties are read while the user looks at the first page, so that their picker opens at once.
        setTimeout(() => void this.master.read(), 1000);
        // Fetched before it is needed: a panel that loads late is placed wrongly, and without a network not at all.
        void idle()
          .then(modals.popover)
          .catch(() => undefined);
      });
  }

  /** The first page is drawn: it takes the place of the start screen. */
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
