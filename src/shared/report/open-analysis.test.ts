import type { UserService } from '../../session/user/user.service';
import { openAnalysis, thisMonth } from './open-analysis';

it('opening an analysis resets the values of the previous one', () => {
  const navigateForward = vi.fn();
  const user = { navCtrl: { navigateForward } } as unknown as UserService;
  const period = { from: '01-MAR-2026', to: '31-MAR-2026' };
  openAnalysis(user, { rows: [], usr: 'ALL', day: '05-MAR-2026', period, state: { SEGMENT_VAL: 'CC' } });
  expect(user).toMatchObject({ partyall: true, ana_fdt: period.from, votdt: period.to, partyBack: '' });

  const { from: FDT, to: TDT } = thisMonth();
  openAnalysis(user, { rows: [{ SNO: '1' }], usr: 'RAVI', back: 'DASHBOARD' });
  expect(user).toMatchObject({ partyusr: 'RAVI', partyall: false, partydt: '', partyBack: 'DASHBOARD' });
  expect(user).toMatchObject({ ana_fdt: FDT, ana_tdt: TDT, vofdt: '', votdt: '' });
  expect(navigateForward).toHaveBeenLastCalledWith('/partylist', { state: { partytype: 'VPDASH', FDT, TDT } });
});
