import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { localServer } from '../../../tests/local-server';
import { UserService } from '../../session/user/user.service';
import { VodashdetPage } from './vodashdet.page';

it('opens the map of a day with all its visits, even if the analysis was filtered', async () => {
  const { company, interceptor } = localServer('DORVIK', 'ADMIN');
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptors([interceptor])), provideIonicAngular()],
  });
  const user = TestBed.inject(UserService);
  vi.spyOn(user.navCtrl, 'navigateForward').mockResolvedValue(true);
  const DT = '05-FEB-2020';
  company.visits = ['ATTENDANCE', 'MEETING', 'CALL BACK'].map((FOLLOWACTION, i) => ({
    SNO: `d${i}`,
    USR: 'PRIYA',
    DT,
    DTTM: `${DT} ${i + 9}:00`,
    FOLLOWACTION,
    CHECKINLAT: '28',
    CHECKINLONG: '77',
  }));
  const period = { ana_fdt: DT, ana_tdt: DT, vofdt: DT, votdt: DT };
  const partydata = [{ ...company.visits[2], LATITUDE: '28', LONGITUDE: '77' }];
  Object.assign(user, { ...period, partydata, partyusr: 'PRIYA', varUsr: 'ADMIN' });
  const fixture = TestBed.createComponent(VodashdetPage);
  fixture.autoDetectChanges();
  const page = fixture.nativeElement as HTMLElement;
  // The whole month is loaded first, which takes a busy machine longer.
  await vi.waitFor(() => expect(page.querySelector('[title="View Map"]')).not.toBeNull(), 10_000);
  page.querySelector<HTMLElement>('[title="View Map"]')?.click();
  expect(user.gmap_list).toHaveLength(3);
});
