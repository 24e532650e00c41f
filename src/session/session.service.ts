import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { deviceKind, firstPlatformName } from '../platform/device';
import { AppStorage, StorageFailure } from './storage';
import { LoginSequence } from './login-sequence';
import { leaveQueues } from './queues';
import { resetState } from './user/state';
import { UserService } from './user/user.service';

/** Starts and ends a user's session: layout, reload of the settings, logout. */
@Injectable({ providedIn: 'root' })
export class Session {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);

  /** "core" is the desktop layout. Users with the designation "DESKTOP" get it on every device. */
  setLayout(): void {
    this.user.showview1 = firstPlatformName();
    const wide = this.user.showview1 === 'desktop' || this.user.designation === 'DESKTOP';
    this.user.varplatform = wide ? 'core' : this.user.showview1;
  }

  /** Emits after a logout and when the user enters another edition: whatever is open must close then. */
  readonly ended = new Subject<void>();
  /** Why the session ended, for the login page. Empty if the user logged out. */
  whyEnded = '';
  /** Emits after each reload for which all responses arrived. */
  readonly reloaded = new Subject<void>();
  private reloading?: Promise<void>;
  /** Whether another reload was requested while one was running. */
  private wantsAnother = false;

  constructor() {
    // The server refuses the connection data, for example after a password change. Several requests may fail at once:
    // one reload, which logs in again, is enough for all of them.
    this.user.expired.subscribe(() => {
      if (this.storage.owner && !this.reloading) void this.reload();
    });
  }

  /** A `LoginSequence` serves one successful login, so each reload needs a new one. */
  newLogin = (): LoginSequence => new LoginSequence(this.user, this.storage, reason => this.logout(reason));

  /** Restarts the session from the stored login responses, as after a restart of the app. */
  async resume(): Promise<void> {
    resetState(this.user);
    this.ended.next();
    this.setLayout();
    const login = this.newLogin();
    await login.restore();
    // The users' pictures aren't among the stored login responses.
    void login.loadPictures().catch(() => undefined);
  }

  /** Downloads settings, company and parties again, while the user goes on working. */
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
        if (!(await this.newLogin().reload())) continue;
        // Everything has arrived, also what had failed to load after the login.
        this.user.missing.clear();
        this.reloaded.next();
      } while (this.wantsAnother);
    } catch (failure) {
      if (failure instanceof StorageFailure) throw failure;
      this.user.missing.add(this.again);
    }
  }

  /** Clears the user's state and the storage. The queues are kept until the same user logs in again. */
  async logout(reason = ''): Promise<void> {
    // This must come first: it fails if the storage is full, and then the user has to stay logged in.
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
