import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { modals } from '../../pages';
import { pairs } from '../../platform/form';
import { isShown, openAddress, restart, wouldLose } from '../../platform/windows';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../picker/overlays.service';

/** The version of the installed app, as it was built. Without `apk_hardcversion`, no newer package is offered. */
export interface InstalledApp {
  showverno: string;
  apk_hardcversion?: string;
}

/** Lets the service worker download the newest files, since a restart uses those that are on the device. */
async function filesAreHere(): Promise<boolean> {
  // A forced reload bypasses the worker, so `controller` may be empty. The next start uses the worker all the same.
  const worker = (await navigator.serviceWorker?.getRegistration())?.active;
  if (!worker) return true;
  const { port1, port2 } = new MessageChannel();
  return new Promise(done => {
    port1.onmessage = ({ data }) => done(data as boolean);
    worker.postMessage('update', [port2]);
  });
}

/** Whether a dialog or a menu covers the page. Ionic then hides the page from screen readers. */
const isBehind = (): boolean => !!document.querySelector('ion-router-outlet[aria-hidden]');

/** Offers a newer version of the app: a browser restarts the app, an installed app downloads its package. */
@Injectable({ providedIn: 'root' })
export class VersionCheck {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly overlays = inject(Overlays);

  /** Set as long as a new version has to be offered. If it can't be shown now, the next start page tries again. */
  waits = false;
  /** Whether the offer is open: several entries of a start page may have waited for the same files. */
  private isOpen = false;

  /**
   * Shows the offer, on which any tap restarts the app. So it never opens while unsaved input would be lost, over
   * another page than the one that asked, or over a dialog. Its code is loaded first, as this may take a while, too.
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
    // Entering a start page takes a moment, in which the user may have opened another page.
    const page = ['new-task-in', 'dashboard'].some(isShown) ? location.href : '';
    const apporbrowser = await this.storage.get<string>('platform_type');
    const [app, browser] = [apporbrowser === 'app', apporbrowser === 'browser'];
    // A test deployment has this name in its address, and version numbers of its own.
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
    // Set before the files are requested, since the service worker may end without a response.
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
