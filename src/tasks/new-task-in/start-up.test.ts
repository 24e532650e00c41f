import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { localServer } from '../../../tests/local-server';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { AfterLogin } from '../../shared/login/after-login';
import { KeptLists } from './kept-lists';
import { StartUp } from './start-up';

function newPage() {
  TestBed.resetTestingModule();
  const server = localServer('TASK', 'RAVI');
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([server.interceptor])),
      { provide: NavController, useValue: {} },
      KeptLists,
      StartUp,
      AfterLogin,
    ],
  });
  const user = TestBed.inject(UserService);
  Object.assign(user, { varUsr: 'RAVI', showtoast: vi.fn() });
  return { server, user, storage: TestBed.inject(AppStorage), startUp: TestBed.inject(StartUp) };
}

describe('the start of the landing page', () => {
  it('is skipped when the user returns from a chat, but not on a new page', async () => {
    const { server, user, storage, startUp } = newPage();
    user.ActiveChat = 'YES';
    expect(await startUp.enter()).toBe(true);
    await vi.waitFor(async () => expect(await storage.get('Task_Emails')).toHaveLength(server.company.users.length));
    expect(await startUp.enter()).toBe(false);
  });
});
