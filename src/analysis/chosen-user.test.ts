import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { NEVER } from 'rxjs';
import { UserService } from '../session/user/user.service';
import { CollectionPage } from './collection/collection.page';
import { PerformancePage } from './performance/performance.page';

it.each([
  ['collections', CollectionPage, 'visituser'],
  ['performance', PerformancePage, 'usr'],
])('shows the %s of the chosen user, not of the reader', (_, page, column) => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideIonicAngular()] });
  const user = TestBed.inject(UserService);
  Object.assign(user, { varUsr: 'ADMIN', partyusr: 'KAVITA', taskStUser: 'KAVITA' });
  const request = vi.spyOn(user, 'p_service').mockReturnValue(NEVER);
  TestBed.createComponent<object>(page).detectChanges();
  expect(new URLSearchParams(request.mock.lastCall?.[1]).get(column)).toBe('KAVITA');
});
