import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { of } from 'rxjs';
import { askBeforeUnload } from '../../platform/windows';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../picker/overlays.service';
import { VersionCheck } from './version-check';

describe('the version check', () => {
  beforeEach(() => history.replaceState(null, '', '/dashboard'));

  const link = 'https://example.org/app.apk';

  it.each([
    ['browser', null, undefined, false, 'dorvik_verno'],
    ['browser', '5', undefined, false, 'dorvik_verno'],
    ['browser', '6', undefined, false, 'dorvik_verno'],
    ['browser', 'none', undefined, false, 'dorvik_verno'],
    ['browser', '4.9', undefined, true, 'dorvik_verno'],
    ['app', '4', undefined, false, 'apk_dorvik_verno'],
    ['app', null, '5', false, 'apk_dorvik_verno'],
    ['app', '5', '6', true, 'apk_dorvik_verno'],
  ])('in the %s (accepted version: %s, build: %s) offers version 5: %s', async (...row) => {
    const [platform, accepted, apk_hardcversion, offered, key] = row;
    const panel = vi.fn();
    const open = vi.spyOn(window, 'open').mockReturnValue(null);
    open.mockClear();
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        { provide: NavController, useValue: {} },
        { provide: Overlays, useValue: { panel, inTurn: (open: () => unknown) => open() } },
      ],
    });
    const user = TestBed.inject(UserService);
    user.getappversion = () => of({ errocr: 'success', message: '5', showverno: 'of the service', link });
    localStorage.clear();
    if (accepted) localStorage.setItem(key, accepted);
    await TestBed.inject(AppStorage).set('platform_type', platform);

    await TestBed.inject(VersionCheck).getversion({ showverno: 'its own', apk_hardcversion });
    expect(panel).toHaveBeenCalledTimes(offered ? 1 : 0);
    expect(localStorage.getItem(key)).toBe('5');
    expect(user.showverno).toBe(platform === 'app' ? 'its own' : 'of the service');
    const reload = platform === 'app' ? 'apk_dorvik_reload' : 'dorvik_reload';
    expect(localStorage.getItem(reload)).toBe(offered ? 'YES' : null);
    expect(open.mock.calls.map(([address]) => address)).toEqual(offered && platform === 'app' ? [link] : []);
  });

  /** A check in a browser that has accepted version 4, while 5 is the latest. */
  async function behind(panel: () => unknown): Promise<VersionCheck> {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        { provide: NavController, useValue: {} },
        { provide: Overlays, useValue: { panel, inTurn: (open: () => unknown) => open() } },
      ],
    });
    TestBed.inject(UserService).getappversion = () => of({ errocr: 'success', message: '5' });
    localStorage.setItem('dorvik_verno', '4');
    await TestBed.inject(AppStorage).set('platform_type', 'browser');
    return TestBed.inject(VersionCheck);
  }

  it('offers no new version while unsaved input would be lost', async () => {
    const panel = vi.fn();
    // Stands for a filled form or a running campaign.
    let loses = true;
    askBeforeUnload(() => loses);
    const check = await behind(panel);
    for (const times of [0, 1]) {
      await check.getversion({ showverno: '' });
      const accepted = localStorage.getItem('dorvik_verno');
      expect([panel.mock.calls.length, check.waits, accepted]).toEqual([times, !times, times ? '5' : '4']);
      loses = false;
    }
  });

  it('offers a version only once, and not over another page or a dialog', async () => {
    const panel = vi.fn(() => new Promise(done => setTimeout(done, 50)));
    const check = await behind(panel);
    const late = check.getversion({ showverno: '' });
    history.pushState(null, '', '/expenses');
    await late;
    // The user has left the start page before it could ask.
    await check.getversion({ showverno: '' });
    history.back();
    const outlet = document.body.appendChild(document.createElement('ion-router-outlet'));
    outlet.setAttribute('aria-hidden', 'true');
    await vi.waitFor(() => expect(location.pathname).toBe('/dashboard'));
    await check.getversion({ showverno: '' });
    expect([panel.mock.calls.length, check.waits]).toEqual([0, true]);
    outlet.remove();
    await Promise.all([1, 2].map(() => check.getversion({ showverno: '' })));
    expect([panel.mock.calls.length, check.waits, localStorage.getItem('dorvik_verno')]).toEqual([1, false, '5']);
  });
});
