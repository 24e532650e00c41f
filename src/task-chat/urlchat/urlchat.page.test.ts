import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { of, throwError } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../../shared/overlays.service';
import { UrlchatPage } from './urlchat.page';

it('offers a Retry until the task is closed, not beyond', async () => {
  const unused = [ActivatedRoute, Overlays].map(provide => ({ provide, useValue: {} }));
  TestBed.configureTestingModule({ providers: [provideHttpClient(), ...unused] });
  const user = TestBed.inject(UserService);
  const url_close_lead = vi.fn(() => of({ STATUS: 'success' }));
  url_close_lead.mockReturnValueOnce(throwError(() => new Error()));
  Object.assign(user, { url_close_lead, showtoast: vi.fn(), internetchecker: vi.fn() });
  const page = TestBed.runInInjectionContext(() => new UrlchatPage());
  await page['sendClose']();
  expect(page['again']).toBeDefined();
  await page['sendClose']();
  expect([page['again'], page['FOLLOWACTION']]).toEqual([undefined, 'CLOSE']);
});
