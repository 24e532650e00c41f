import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { modals } from '../../pages';
import { pairs } from '../../platform/form';
import { isShown, openAddress, restart, wouldLose } from '../../platform/windows';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../picker/overlays.service';

/** What a start page knows of the app that it was installed with. Only one with a number offers to fetch a newer app. */
export interface InstalledApp {
  showverno: string;
  apk_hardcversion?: string;
}

/** Brings the newest files onto the device: the worker starts the app with those that are here. */
async function filesAreHere(): Promise<boolean> {
  // It doesn't control a page that was loaded past it, but it will serve the next start.
  const worker = (await navigator.serviceWorker?.getRegistration())?.active;
  if (!worker) return true;
  const { port1, port2 } = new MessageChannel();
  return new Promise(done => {
    port1.onmessage = ({ data }) => done(data as boolean);
    worker.postMessage('update', [port2]);
  });
}

/** Whether a dialog or a menu lies over the page: the kit hides it from screen readers then. */
const isBehind = (): boolean => !!document.querySelector('ion-router-outlet[aria-hidden]');

/** Offers the newer version of the app: a browser starts it anew, an installed app fetches its package. */
@Injectable({ providedIn: 'root' })
export class VersionCheck {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly overlays = inject(Overlays);

  /** An offer that came at a bad time is made at the next entry of a start page. */
  waits = false;
  /** Several entries may have waited for the same files. */
  private isOpen = false;

  /**
   * Any tap on it starts the app anew, so it never lies over what that would cost, over another page than the one that
   * asked, or over a dialog that its user has opened meanwhile. What it shows may come late, too.
   */
  private async offer(page: string): Promise<boolean> {
    const panel = await modals.popover().catch(() => undefined);
    return this.overlays.inTurn(async () => {
      if (!panel || this.isOpen || wouldLose() || location.href !== page || isBehind()) return false;
      this.isOpen = true;
      await this.overlays.panel('UPDATE');
      this.isOpen = false;
      return true;
    });
  }

  async getversion({ showverno, apk_hardcversion }: InstalledApp): Promise<void> {
    if (!navigator.onLine) return;
    // The entry of a start page takes a moment, in which its user may have gone on.
    const page = ['new-task-in', 'dashboard'].some(isShown) ? location.href : '';
    const apporbrowser = await this.storage.get<string>('platform_type');
    const [app, browser] = [apporbrowser === 'app', apporbrowser === 'browser'];
    const test = location.href.includes('zurizavedi');
    const run_mode = browser ? (test ? 'N' : 'Y') : '';
    const request = this.user.getappversion(app ? 'appverapk.php' : 'appver.php', pairs({ run_mode }));
    const answer = await firstValueFrom(request).catch(() => undefined);
    if (answer?.errocr !== 'success') return;

    const latest = answer.message ?? '';
    this.user.version = latest;
    this.user.showverno = app ? showverno : (answer.showverno ?? '');
    const key = browser ? (test ? 'dorvik_verno_test' : 'dorvik_verno') : 'apk_dorvik_verno';
    const accepted = localStorage.getItem(key);
    const newer = browser && accepted !== null && Number(accepted) < Number(latest);
    const other = app && apk_hardcversion !== undefined && apk_hardcversion !== latest;
    // The worker may end before it answers.
    this.waits = newer || other;
    if (this.waits && !((other || (await filesAreHere())) && (await this.offer(page)))) return;
    this.waits = false;
    localStorage.setItem(key, latest);
    if (other) {
      localStorage.setItem('apk_dorvik_reload', 'YES');
      openAddress(answer.link ?? '');
    } else if (newer) {
      localStorage.setItem('dorvik_reload', 'YES');
      restart(document.baseURI);
    }
  }
}
