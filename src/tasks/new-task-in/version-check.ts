import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../platform/form';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../../shared/overlays.service';

/** What an installed app shows as its version. */
const appVersion = '27.07.24:1';

/** Offers a browser the newer version of the app. An installed app is updated by its shop. */
@Injectable()
export class VersionCheck {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly overlays = inject(Overlays);

  async getversion(): Promise<void> {
    if (!navigator.onLine) return;
    const apporbrowser = await this.storage.get<string>('platform_type');
    const browser = apporbrowser === 'browser';
    const test = location.href.includes('zurizavedi');
    const script = apporbrowser === 'app' ? 'appverapk.php' : 'appver.php';
    const run_mode = browser ? (test ? 'N' : 'Y') : '';
    const answer = await firstValueFrom(this.user.getappversion(script, pairs({ run_mode }))).catch(() => undefined);
    if (answer?.errocr !== 'success') return;

    const latest = answer.message ?? '';
    this.user.version = latest;
    this.user.showverno = apporbrowser === 'app' ? appVersion : (answer.showverno ?? '');
    const key = browser ? (test ? 'dorvik_verno_test' : 'dorvik_verno') : 'apk_dorvik_verno';
    const accepted = localStorage.getItem(key);
    const newer = browser && accepted !== null && Number(accepted) < Number(latest);
    if (newer) await this.overlays.panel('UPDATE');
    localStorage.setItem(key, latest);
    if (!newer) return;
    localStorage.setItem('dorvik_reload', 'YES');
    location.assign(document.baseURI);
  }
}
