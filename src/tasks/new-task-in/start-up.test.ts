import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { of } from 'rxjs';
import { localServer } from '../../../tests/local-server';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../../shared/overlays.service';
import { PartyPosition } from '../../shared/party-position';
import { KeptLists } from './kept-lists';
import { StartUp } from './start-up';
import { VersionCheck } from './version-check';

const panel = vi.fn();

function newPage() {
  TestBed.resetTestingModule();
  panel.mockClear();
  const server = localServer('TASK', 'RAVI');
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([server.interceptor])),
      { provide: NavController, useValue: {} },
      { provide: Overlays, useValue: { panel } },
      { provide: PartyPosition, useValue: { getLocation: vi.fn() } },
      KeptLists,
      StartUp,
      VersionCheck,
    ],
  });
  const user = TestBed.inject(UserService);
  Object.assign(user, { varUsr: 'RAVI', showtoast: vi.fn() });
  return { server, user, storage: TestBed.inject(AppStorage), startUp: TestBed.inject(StartUp) };
}

describe('the start of the landing page', () => {
  it('is left out when the user comes back from a chat, but not by a page built anew', async () => {
    const { server, user, storage, startUp } = newPage();
    user.ActiveChat = 'YES';
    expect(await startUp.enter()).toBe(true);
    await vi.waitFor(async () => expect(await storage.get('Task_Emails')).toHaveLength(server.company.users.length));
    expect(await startUp.enter()).toBe(false);
  });
});

describe('the version check', () => {
  it.each([
    ['browser', null, false, 'dorvik_verno'],
    ['browser', '1', false, 'dorvik_verno'],
    ['browser', 'none', false, 'dorvik_verno'],
    ['browser', '0.9', true, 'dorvik_verno'],
    ['app', null, false, 'apk_dorvik_verno'],
  ])('in the %s that took version %s offers an update: %s', async (platform, accepted, offered, key) => {
    const { user, storage } = newPage();
    user.getappversion = () => of({ errocr: 'success', message: '1' });
    localStorage.clear();
    if (accepted) localStorage.setItem(key, accepted);
    await storage.set('platform_type', platform);
    await TestBed.inject(VersionCheck).getversion();
    expect(panel).toHaveBeenCalledTimes(offered ? 1 : 0);
    expect(localStorage.getItem(key)).toBe('1');
  });
});
