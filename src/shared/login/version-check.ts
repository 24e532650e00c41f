import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../platform/form';
import { openAddress, restart } from '../../platform/windows';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../picker/overlays.service';

/** What a start page knows of the app that it was installed with. Only one with a number offers to fetch a newer app. */
export interface InstalledApp {
  showverno: string;
  apk_hardcversion?: string;
}

/** Offers the newer version of the app: a browser starts it anew, an installed app fetches its package. */
@Injectable({ providedIn: 'root' })
export class VersionCheck {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly overlays = inject(Overlays);

  async getversion({ showverno, apk_hardcversion }: InstalledApp): Promise<void> {
    if (!navigator.onLine) return;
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
    if (newer || other) await this.overlays.inTurn(() => this.overlays.panel('UPDATE'));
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
