import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../picker/overlays.service';
import { PageCodes } from './page-codes.service';

describe('a page code', () => {
  const nav = { navigateRoot: vi.fn(), navigateForward: vi.fn() };
  const overlays = { modal: vi.fn() };
  let user: UserService;
  let codes: PageCodes;

  beforeEach(() => {
    vi.resetAllMocks();
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        { provide: NavController, useValue: nav },
        { provide: Overlays, useValue: overlays },
      ],
    });
    user = TestBed.inject(UserService);
    user.showtoast = vi.fn();
    codes = TestBed.inject(PageCodes);
  });

  it.each([
    ['home', {}, '/new-task-in'],
    ['cparty', {}, '/newparty'],
    ['cparty', { live_offline: 'OFFLINE' }, '/new-party-offline'],
    ['visit', { app_type: 'DORVIK', live_offline: 'OFFLINE' }, '/checkin-offline'],
    ['visit', { app_type: 'COMPLAINT', live_offline: 'OFFLINE' }, '/complaint-in'],
    ['visit', { app_type: 'TASK' }, '/task-in'],
    ['visit', { app_type: 'OPTION' }, '/checkinproject'],
    ['checkout', {}, '/checkout'],
  ])('"%s" with %o opens %s', async (code, mode, page) => {
    Object.assign(user, mode);
    await codes.callpg(code);
    expect(nav.navigateRoot).toHaveBeenCalledWith(page);
    expect(user).toMatchObject({ selectedpage: code, calledfrom_dash: 'DASHBOARD' });
  });

  it('opens nothing if it has no page in this mode', async () => {
    user.live_offline = '';
    await codes.callpg('checkout');
    await codes.callpg('smslog');
    expect(nav.navigateRoot).not.toHaveBeenCalled();
    expect(user.selectedpage).toBe('smslog');
  });

  it.each([
    [{ app_type: 'PROJECT', complaint_allowed: 'N' }, '/checkinproject'],
    [{ app_type: 'PROJECT', complaint_allowed: 'Y' }, '/newparty'],
    [{ app_type: 'PROJECT', complaint_allowed: 'N', live_offline: 'OFFLINE' }, '/new-party-offline'],
  ])('"partylist" with %o opens the picked party in %s', async (mode, page) => {
    Object.assign(user, mode, { fix_party: 'N' });
    const data = { party: 'Shree Stores', code: '7' };
    overlays.modal.mockResolvedValueOnce(undefined).mockResolvedValueOnce(data);
    await codes.callpg('partylist');
    expect(nav.navigateRoot).not.toHaveBeenCalled();
    await codes.callpg('partylist');
    expect(nav.navigateRoot).toHaveBeenCalledWith(page);
    expect(user).toMatchObject({ selected_party: [{ data }], varParty: 'Shree Stores' });
  });

  it('"partylist" is refused to users with a fixed party', async () => {
    user.fix_party = 'Y';
    await codes.callpg('partylist');
    expect(user.showtoast).toHaveBeenCalledWith('Party Selection not allowed.');
    expect(overlays.modal).not.toHaveBeenCalled();
  });

  it('"saleorder" opens the sale page of the company, if it has one', async () => {
    await codes.callpg('saleorder');
    user.sale_mode = 'WEBDEALER';
    await codes.callpg('saleorder');
    user.app_form = 'POS';
    await codes.callpg('saleorder');
    expect(nav.navigateForward.mock.calls).toEqual([['/kot'], ['/saleord-fre']]);
    expect(user.showtoast).toHaveBeenCalledWith('Form not defined.');
  });
});
