import { provideHttpClient } from '@angular/common/http';
import { Component, createComponent, createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { ThisTab } from '../platform/this-tab';
import { inTurn } from '../session/queues';
import { LeftForms } from '../shared/form/left-forms.service';
import { UnsavedForm } from '../shared/form/unsaved-form';
import { PartyForm } from '../shared/party/party-record';
import { PartyPage } from './party-page';

@Component({ template: '', providers: [UnsavedForm] })
class NewPage extends PartyPage {
  /** Opens the page as an incoming call from this phone number does. */
  async open(phone = ''): Promise<PartyForm> {
    this.unsaved.fill(this.form, { phone });
    await this.resume();
    return this.form;
  }
  write = (values: Partial<PartyForm>): unknown => Object.assign(this.form, values);
  change = (): unknown => (this.val = 'true');
}

/** Simulates a restart of the app. The pages of the previous run are never destroyed. */
const startAnew = (): NewPage => {
  const environmentInjector = createEnvironmentInjector([ThisTab, LeftForms], TestBed.inject(EnvironmentInjector));
  return createComponent(NewPage, { environmentInjector }).instance;
};

const hide = (): Promise<void> => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  return inTurn(async () => undefined);
};

it('restores an unsaved new party once after a restart, but not for another caller', async () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideIonicAngular()] });
  // Changes to a stored party aren't restored: the user picks that party again.
  const stored = startAnew();
  stored.write({ name: 'Echo' });
  stored.change();
  await hide();
  expect((await startAnew().open()).name).toBeUndefined();

  startAnew().write({ name: 'Delta', phone: '9811000001' });
  await hide();
  expect(await startAnew().open('9811000002')).toMatchObject({ phone: '9811000002' });
  const page = startAnew();
  expect(await page.open('9811000001')).toMatchObject({ name: 'Delta' });
  expect(page.mayBeLeft()).toBe('ask');
  expect((await startAnew().open()).name).toBeUndefined();
});
