import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular';
import { of } from 'rxjs';
import { ItemMaster } from './item-master';
import { ItemRow } from './rows';
import { UserService } from './user/user.service';

const named = (NAME: string) => [{ NAME }];

it.each<[string, Record<string, ItemRow[]>, string, string]>([
  ['from memory', { memory: named('Held'), productinfo: named('Stored') }, 'LIVE', 'Held'],
  ['from the storage', { productinfo: named('Stored'), PRODUCTLIST: named('Synced') }, 'LIVE', 'Stored'],
  ['from the server if the stored list is empty', { productinfo: [] }, 'LIVE', 'Asked'],
  ['from the server if only the offline list is stored', { PRODUCTLIST: named('Synced') }, 'LIVE', 'Asked'],
  ['from the offline list if offline', { memory: named('Held'), PRODUCTLIST: named('Synced') }, 'OFFLINE', 'Synced'],
  ['from the server if offline without a list', { productinfo: named('Stored') }, 'OFFLINE', 'Asked'],
])('reads the items %s', async (_, { memory = [], ...stored }, live, found) => {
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
