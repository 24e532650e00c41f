import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { UserService } from '../../session/user/user.service';
import { Overlays } from './overlays.service';
import { newParty, Pickers } from './pickers.service';

describe('the party picker', () => {
  it.each([
    ['LIVE', undefined, '/newparty'],
    ['OFFLINE', () => true, '/new-party-offline'],
    ['LIVE', () => Promise.resolve(false), undefined],
  ])('%s leads to the form of a new party, unless the opener stays', async (live_offline, mayLeave, page) => {
    const navigate = vi.fn();
    const nav = { navigateRoot: navigate, navigateForward: navigate };
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        { provide: NavController, useValue: nav },
        { provide: Overlays, useValue: { modal: () => Promise.resolve(newParty) } },
      ],
    });
    const user = TestBed.inject(UserService);
    user.live_offline = live_offline;
    expect(await TestBed.inject(Pickers).party({ mayLeave })).toBeUndefined();
    expect(navigate.mock.calls).toEqual(page ? [[page]] : []);
    expect(user.new_task_dismiss).toBe(page ? 'DISMISS' : 'XX');
  });
});
