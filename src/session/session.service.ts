import { inject, Injectable } from '@angular/core';
import { deviceKind, firstPlatformName } from '../platform/device';
import { AppStorage } from './storage';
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

  /** A login object serves one attempt to get in, so each reload takes a fresh one. */
  newLogin = (): LoginSequence => new LoginSequence(this.user, this.storage, () => this.logout());

  /** Logs in again with the remembered credentials. A party page ("PARTY") stays on screen meanwhile. */
  async reload(calledlogin: '' | 'PARTY' = ''): Promise<void> {
    if (!navigator.onLine) return this.user.internetchecker(() => this.reload(calledlogin), 'SAVE');
    localStorage.setItem('dorvik_reload', 'YES');
    this.user.calledlogin = calledlogin;
    await this.newLogin().getstore();
  }

  /** Empties the user's state and the storage; records that were not uploaded yet wait for their user. */
  async logout(): Promise<void> {
    // First of all, since a full device may refuse it: then the user stays logged in.
    await leaveQueues(this.storage);
    resetState(this.user);
    this.setLayout();
    localStorage.setItem('app_type', 'TASK');
    localStorage.setItem('YEARLY ANALYSIS', '');
    await this.storage.set('platform_type', deviceKind());
    localStorage.setItem('V_CRED', 'NO');
    this.user.toggle = false;
    const tenant = localStorage.getItem('S');
    await this.user.navCtrl.navigateRoot(tenant ? `/login/?id=${encodeURIComponent(tenant)}` : '/login');
  }
}
