import { provideHttpClient } from '@angular/common/http';
import { Injector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';

import { ThisTab } from '../../platform/this-tab';
import { inTurn } from '../../session/queues';
import { SaveKey } from '../../session/save-key';
import { UserService } from '../../session/user/user.service';
import { LeftForms } from './left-forms.service';

function start() {
  const nav = { navigateBack: vi.fn() };
  const providers = [provideHttpClient(), { provide: NavController, useValue: nav }];
  TestBed.resetTestingModule().configureTestingModule({ providers });
  return { user: TestBed.inject(UserService), nav, forms: TestBed.inject(LeftForms) };
}
const form = { party: 'Delta', leave_from: '05-MAR-2026' };

describe('a form that was left for the camera', () => {
  beforeEach(() => void vi.spyOn(history, 'back').mockImplementation(() => undefined));

  it('is restored once, with its picture', async () => {
    const { user, forms, nav } = start();
    await user.storage.set('platform_type', 'browser');
    await forms.toCamera('checkin', form, 'ATTENDANCE');
    expect(nav.navigateBack).toHaveBeenCalledWith('/home');
    await forms.finish('data:image/jpeg;base64,abc');
    expect(await forms.back('checkout')).toBeUndefined();
    expect(await forms.back('checkin')).toEqual({ form, picture: 'data:image/jpeg;base64,abc' });
    expect(await forms.back('checkin')).toBeUndefined();
  });

  it('is restored after an app restart, but only for the same party and user', async () => {
    await start().forms.toCamera('checkin', form);
    const { forms: next, user } = start();
    expect(await next.back('checkin', () => true)).toBeUndefined();
    // The form that is open now may need a photo, too.
    await next.toCamera('checkin', { party: 'Gamma' });
    user.backfrom = 'camera';
    expect(await next.back('checkin')).toEqual({ form: { party: 'Gamma' }, picture: '' });
    expect(await next.back('checkin')).toEqual({ form, picture: '' });
    // Of two lost forms, each is restored for its own party.
    for (const party of ['Delta', 'Gamma']) {
      await start().forms.toCamera('checkin', { party });
      await new Promise(done => setTimeout(done, 2));
    }
    const { forms: last } = start();
    for (const party of ['Delta', 'Gamma']) {
      expect((await last.back<typeof form>('checkin', held => held.party !== party))?.form.party).toBe(party);
    }
    await start().forms.toCamera('checkin', form);
    const other = start();
    await other.user.storage.handOver('another company/RAVI');
    expect(await other.forms.back('checkin')).toBeUndefined();
    await other.user.storage.handOver('');
    const { forms } = start();
    await forms.toCamera('checkin', form);
    expect(await forms.back('checkin')).toBeUndefined();
  });

  it('is restored after midnight, but not the next morning', async () => {
    for (const [now, held] of [
      ['2026-01-06T00:02', form],
      ['2026-01-06T08:00', undefined],
    ] as const) {
      vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-01-05T23:58') });
      await start().forms.toCamera('checkin', form);
      vi.setSystemTime(new Date(now));
      expect((await start().forms.back('checkin'))?.form).toEqual(held);
    }
    vi.useRealTimers();
  });

  it('is stored and restored even if the storage is damaged', async () => {
    for (const damage of ['[', { at: 1 }, [null, 5, {}]]) {
      const { user, forms } = start();
      await user.storage.set('PHOTO_TRIPS', damage);
      await forms.toCamera('checkin', form);
      user.backfrom = 'camera';
      expect(await forms.back('checkin')).toEqual({ form, picture: '' });
    }
  });

  it('is restored only in its own tab while that is open', async () => {
    const { user, forms } = start();
    await forms.toCamera('checkin', form);
    const tab = TestBed.inject(ThisTab).id;
    const open = vi.spyOn(navigator.locks, 'query').mockResolvedValue({ held: [{ name: tab }] });
    const other = start();
    expect(await other.forms.back('checkin')).toBeUndefined();
    await other.forms.toCamera('checkin', { party: 'Gamma' });
    await other.forms.finish('data:,gamma');
    user.backfrom = 'camera';
    expect(await forms.back('checkin')).toEqual({ form, picture: '' });
    open.mockRestore();
  });

  it('is also kept while another app is open, and restored only after a restart', async () => {
    const { user, forms } = start();
    // Tablets use the desktop's layout, "core".
    user.varplatform = 'core';
    const touched = vi.spyOn(window, 'matchMedia').mockReturnValue({ matches: true } as MediaQueryList);
    const hidden = vi.spyOn(document, 'hidden', 'get');
    const turn = (isHidden: boolean): Promise<void> => {
      hidden.mockReturnValue(isHidden);
      document.dispatchEvent(new Event('visibilitychange'));
      return inTurn(async () => undefined);
    };
    const pages = ['checkin', 'expenses'];
    let isSaved = false;
    const key = new SaveKey();
    TestBed.runInInjectionContext(() => {
      pages.forEach(page => forms.keepHidden(() => ({ page, form })));
      forms.keepHidden(() => (isSaved ? undefined : { page: 'checkout', form }));
      forms.keepHidden(() => ({ page: 'task-in', form: { key } }));
    });
    await turn(true);
    await turn(false);
    await turn(true);
    expect(await forms.back('expenses')).toBeUndefined();
    isSaved = true;
    // The request waits for the position, and is sent only after the phone was locked.
    key.pairFor('Delta');
    TestBed.tick();
    // The pages of the first start aren't destroyed, since the phone closed the app.
    const next = Injector.create({ providers: [ThisTab, LeftForms], parent: TestBed.inject(Injector) }).get(LeftForms);
    for (const page of pages) expect(await next.back(page)).toEqual({ form, picture: '' });
    for (const page of ['expenses', 'checkout']) expect(await next.back(page)).toBeUndefined();
    expect((await next.back<{ key: object }>('task-in'))?.form.key).toMatchObject({ record: '["Delta"]' });
    touched.mockRestore();
  });
});
