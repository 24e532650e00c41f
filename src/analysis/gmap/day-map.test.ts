import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { localServer } from '../../../tests/local-server';
import { settings } from '../../platform/settings';
import { UserService } from '../../session/user/user.service';
import { DayMap } from './day-map';

afterEach(() => (settings.map_sketch = false));

it("stores each entry's own distance, and beelines only if the deployment lets them count", async () => {
  const { company, asked, interceptor } = localServer('DORVIK', 'ADMIN');
  TestBed.configureTestingModule({ providers: [DayMap, provideHttpClient(withInterceptors([interceptor]))] });
  vi.spyOn(TestBed.inject(UserService), 'showtoast').mockReturnValue();
  const places = ['28.00', '28.01', '28.03'].map((LATITUDE, i) => ({ SNO: `d${i}`, LATITUDE, LONGITUDE: '77' }));
  Object.assign(company, { visits: places.map(({ SNO }) => ({ SNO, USR: 'RAVI' })), legs: {} });
  for (const isAccepted of [false, true]) {
    settings.map_sketch = isAccepted;
    const rows = places.map(place => ({ ...place }));
    await TestBed.inject(DayMap).drawDistances(document.createElement('div'), rows, false);
  }
  await vi.waitFor(() => expect(company.legs).toEqual({ d0: {}, d1: { metres: 1112 }, d2: { metres: 2224 } }), 10_000);
  expect(asked).toEqual(['upd_distance.php']);
});
