import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { firstValueFrom } from 'rxjs';
import { UserService } from '../session/user/user.service';
import { UnsavedForm } from '../shared/form/unsaved-form';
import { PartyPage } from './party-page';

@Component({ template: '', providers: [UnsavedForm] })
class ChangePage extends PartyPage {
  override changeMaster = super.changeMaster;
}

it("doesn't list a changed party twice after the office has renamed it", async () => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideHttpClientTesting(), provideIonicAngular()],
  });
  const user = TestBed.inject(UserService);
  await user.storage.set('PARTYLIST', [{ PARTY: 'Delta' }, { PARTY: 'Echo' }]);
  const master = firstValueFrom(user.callpartyList());
  const page = TestBed.createComponent(ChangePage).componentInstance;
  for (const party of ['Delta', 'Echo']) await page.changeMaster({ party, person: 'Asha' });
  const data = [{ PARTY: 'Delta Stores' }, { PARTY: 'Echo' }];
  TestBed.inject(HttpTestingController)
    .expectOne(() => true)
    .flush(JSON.stringify({ data }));
  expect(await master).toEqual({ data: [{ PARTY: 'Delta Stores' }, { PARTY: 'Echo', PERSON: 'Asha' }] });
});
