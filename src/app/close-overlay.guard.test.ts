import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { UserService } from '../session/user/user.service';
import { MayBeLeft } from '../shared/form/leaving';
import { PageStack } from '../shared/form/page-stack';
import { closeOverlay } from './close-overlay.guard';

const [order, checkin]: { mayBeLeft: () => MayBeLeft }[] = [{ mayBeLeft: () => 'ask' }, { mayBeLeft: () => 'ask' }];
const saving = { mayBeLeft: () => false as const };

it.each<[string, string, object[], object, number, boolean]>([
  ['asks once about two unsaved forms', '/dashboard', [checkin, order], {}, 1, false],
  ['leaves pages without a form', '/dashboard', [{}, {}], {}, 0, true],
  ['stays on a page that is saving', '/dashboard', [checkin, saving], {}, 0, false],
  ['opens the camera from a form without a question', '/home', [{}, order], {}, 0, true],
  ['asks about a form below the one that opens the camera', '/home', [checkin, order], {}, 1, false],
  ['leaves all forms after a logout', '/login', [checkin, order], { replaceUrl: true }, 0, true],
])('%s', async (_, to, pages, extras, questions, free) => {
  const create = vi.fn().mockResolvedValue({ present: vi.fn(), onDidDismiss: async () => ({ role: 'cancel' }) });
  const navigation = { extractedUrl: to, extras, trigger: 'imperative' };
  TestBed.configureTestingModule({
    providers: [
      { provide: PageStack, useValue: { pages, ending: () => pages } },
      { provide: UserService, useValue: { alertCtrl: { create } } },
      { provide: Router, useValue: { currentNavigation: () => navigation, serializeUrl: (url: string) => url } },
    ],
  });
  const guard = () => closeOverlay(undefined, {} as never, {} as never, {} as never);
  expect(await TestBed.runInInjectionContext(guard)).toBe(free);
  expect(create).toHaveBeenCalledTimes(questions);
});
