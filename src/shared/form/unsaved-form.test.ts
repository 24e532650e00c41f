import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { UserService } from '../../session/user/user.service';
import { UnsavedForm } from './unsaved-form';

it.each<[string, boolean, object, string, boolean]>([
  ['as the form filled it', true, {}, '/dashboard', false],
  ['with a field emptied', true, { action: '' }, '/dashboard', false],
  ['with a remark', false, { remark: 'Met Anil' }, '/dashboard', false],
  ['with another action', false, { action: 'CLOSE' }, '/dashboard', false],
  ['with a remark for the camera', true, { remark: 'Met Anil' }, '/home', false],
  ['with a remark for a new party', true, { remark: 'Met Anil' }, '/newparty?x=1', false],
  ['while it is saved', false, { remark: 'Met Anil' }, '/dashboard', true],
])('a form %s may be left without a question: %s', async (_, free, typed, to, saving) => {
  const create = vi.fn().mockResolvedValue({ present: vi.fn(), onDidDismiss: async () => ({ role: 'cancel' }) });
  const providers = [
    UnsavedForm,
    { provide: UserService, useValue: { alertCtrl: { create } } },
    { provide: Router, useValue: { currentNavigation: () => ({ extractedUrl: to }) } },
  ];
  const form = TestBed.configureTestingModule({ providers }).inject(UnsavedForm);
  const entry = { remark: '', action: '', stops: [] as string[] };
  form.begin(entry);
  form.fill(entry, { action: 'VISIT AGAIN' });
  expect(await form.mayBeLeft({ ...entry, ...typed }, saving, 'newparty')).toBe(free);
  expect(create).toHaveBeenCalledTimes(free || saving ? 0 : 1);
});
