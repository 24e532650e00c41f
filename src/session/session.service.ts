import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { deviceKind, firstPlatformName } from '../platform/device';
import { AppStorage, StorageFailure } from './storage';
import { LoginSequence } from './login-sequence';
import { leaveQueues } from './queues';
import { resetState } from './user/state';
import { UserService } from './user/user.service';

/** The start and the end of a user's work: layout, reload of the settings, logout. */
@Injectable({ providedIn: 'root' })
export class Session {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);

  /** "core" is the wide layout; a user may be set to it on any device. */
  setLayout(): void {
    this.user.showview1 = firstPlatformName();
    const wide = this.user.showview1 === 'desktop' || this.user.designation === 'DESKTOP';
    this.user.varplatform = wide ? 'core' : this.user.showview1;
  }

  /** The user is out, or goes on as after a restart: nothing that was his stays open or is remembered. */
  readonly ended = new Subject<void>();
  /** What the login page says about it, where he didn't leave by himself. */
  whyEnded = '';
  /** After each reload that brought everything. */
  readonly reloaded = new Subject<void>();
  private reloading?: Promise<void>;
  /** Something changed while a reload was under way. */
  private wantsAnother = false;

  constructor() {
    // The service no longer knows this connection, as after a change of the password. One login serves all that failed.
    this.user.expired.subscribe(() => {
      if (this.storage.owner && !this.reloading) void this.reload();
    });
  }

  /** A login object serves one attempt to get in, so each reload takes a fresh one. */
  newLogin = (): LoginSequence => new LoginSequence(this.user, this.storage, reason => this.logout(reason));

  /** Goes on from what is stored, as after a restart of the app. */
  async resume(): Promise<void> {
    resetState(this.user);
    this.ended.next();
    this.setLayout();
    const login = this.newLogin();
    await login.restore();
    // They are no part of the stored answers.
    void login.loadPictures().catch(() => undefined);
  }

  /** Fetches settings, company and parties anew, while the user works on. */
  async reload(): Promise<void> {
    localStorage.setItem('dorvik_reload', 'YES');
    this.user.missing.delete(this.again);
    if (!navigator.onLine) return this.user.internetchecker(this.again, 'ACTION');
    this.wantsAnother = !!this.reloading;
    return (this.reloading ??= this.reloadAll().finally(() => (this.reloading = undefined)));
  }
  private readonly again = (): Promise<void> => this.reload();

  private async reloadAll(): Promise<void> {
    try {
      do {
        this.wantsAnother = false;
        if (await this.newLogin().reload()) this.reloaded.next();
      } while (this.wantsAnother);
    } catch (failure) {
      if (failure instanceof StorageFailure) throw failure;
      this.user.missing.add(this.again);
    }
  }

  /** Empties the user's state and the storage; records that were not uploaded yet wait for their user. */
  async logout(reason = ''): Promise<void> {
    // First of all, since a full device may refuse it: then the user stays logged in.
    await leaveQueues(this.storage);
    resetState(this.user);
    this.user.missing.clear();
    this.whyEnded = reason;
    this.ended.next();
    this.setLayout();
    localStorage.setItem('app_type', 'TASK');
    localStorage.setItem('YEARLY ANALYSIS', '');
    await this.storage.set('platform_type', deviceKind());
    localStorage.setItem('V_CRED', 'NO');
    this.user.toggle = false;
    const tenant = localStorage.getItem('S');
    const login = tenant ? `/login/?id=${encodeURIComponent(tenant)}` : '/login';
    await this.user.navCtrl.navigateRoot(login, { replaceUrl: true });
  }
}
