import { HttpHeaderResponse, HttpHeaders, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { UserService } from './user.service';

it('returns the response even if the local storage is full', async () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const user = TestBed.inject(UserService);
  const kept = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError');
  });
  const address = `${user.main_varUrl}list.php`;
  const answer = firstValueFrom(user.servicecall('', address));
  const request = TestBed.inject(HttpTestingController).expectOne(address);
  request.event(new HttpHeaderResponse({ headers: new HttpHeaders({ Date: 'Sat, 26 Dec 2026 01:00:00 GMT' }) }));
  request.flush('{"STATUS":"success"}');
  expect(await answer).toEqual({ STATUS: 'success' });
  expect(kept).toHaveBeenCalled();
  kept.mockRestore();
});
