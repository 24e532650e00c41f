import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { of, throwError } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../../shared/picker/overlays.service';
import { UrlchatPage } from './urlchat.page';

function newPage(answers: Partial<UserService>) {
  const unused = [ActivatedRoute, Overlays].map(provide => ({ provide, useValue: {} }));
  TestBed.configureTestingModule({ providers: [provideHttpClient(), ...unused] });
  const user = TestBed.inject(UserService);
  Object.assign(user, { showtoast: vi.fn(), internetchecker: vi.fn(), ...answers });
  return { user, page: TestBed.runInInjectionContext(() => new UrlchatPage()) };
}

it('offers a Retry until the task is closed', async () => {
  const url_close_lead = vi.fn(() => of({ STATUS: 'success' }));
  url_close_lead.mockReturnValueOnce(throwError(() => new Error()));
  const { page, user } = newPage({ url_close_lead });
  await page['sendClose']();
  expect(user.lacksAnswers).toBe(true);
  await page['sendClose']();
  expect([user.lacksAnswers, page['FOLLOWACTION']]).toEqual([false, 'CLOSE']);
});

it('says why an open link is no longer valid', async () => {
  const refusal = { STATUS: 'error', MESSAGE: 'The account behind this link is closed.' };
  const { page, user } = newPage({ p_service: <T>() => of(refusal as T) });
  user.expired.next();
  await vi.waitFor(() => expect(page['refusal']).toBe(refusal.MESSAGE));
  expect(page['canWrite']).toBe(false);
});
