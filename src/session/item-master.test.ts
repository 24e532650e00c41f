import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { of } from 'rxjs';
import { ItemMaster } from './item-master';
import { ItemRow } from './rows';
import { UserService } from './user/user.service';

const named = (NAME: string) => [{ NAME }];

it.each<[string, Record<string, ItemRow[]>, string, string]>([
  ['in memory', { memory: named('Held'), productinfo: named('Stored') }, 'LIVE', 'Held'],
  ['on the device', { productinfo: named('Stored'), PRODUCTLIST: named('Synced') }, 'LIVE', 'Stored'],
  ['none yet on the device', { productinfo: [] }, 'LIVE', 'Asked'],
  ['nowhere', { PRODUCTLIST: named('Synced') }, 'LIVE', 'Asked'],
  ['in memory and on the device', { memory: named('Held'), PRODUCTLIST: named('Synced') }, 'OFFLINE', 'Synced'],
  ['not on the device', { productinfo: named('Stored') }, 'OFFLINE', 'Asked'],
])('items that are %s (%o) serve a user who works %s: %s', async (_, { memory = [], ...stored }, live, found) => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), { provide: NavController, useValue: {} }],
  });
  const user = TestBed.inject(UserService);
  Object.assign(user, { allItemsList: memory, live_offline: live, k_item: () => of(named('Asked')) });
  for (const key of ['productinfo', 'PRODUCTLIST']) await user.storage.remove(key);
  for (const [key, rows] of Object.entries(stored)) await user.storage.set(key, rows);
  await TestBed.inject(ItemMaster).read();
  expect(user.allItemsList).toEqual(named(found));
});
