import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { getDtTmNew } from '../../platform/dates';
import { OfflineService } from '../../session/offline/offline.service';
import { leaveQueues } from '../../session/queues';
import { AppStorage } from '../../session/storage';
import { checkOutStamp, OpenVisits } from './open-visits.service';

it('an uploaded visit can be checked out before the list of open visits is loaded', async () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const [storage, offline] = [TestBed.inject(AppStorage), TestBed.inject(OfflineService)];
  // Logs out the user of an earlier test.
  await leaveQueues(storage);
  const asked = (script: string) =>
    vi.waitFor(() => TestBed.inject(HttpTestingController).expectOne(({ url }) => url.endsWith(script)), 3000);
  const [closed, open] = [1, 2].map(SNO_LOCAL => ({ SNO_LOCAL, STATUS: 'SUCCESS' }));
  await storage.set('formData', [{ SNO_LOCAL: 1 }, { SNO_LOCAL: 2 }]);
  const upload = offline.getObject();
  const reply = JSON.stringify({ status: 'Success', response: [closed, open] });
  (await asked('visitat_receipt_offline.php')).flush(reply);
  (await asked('check_attend.php')).error(new ProgressEvent('error'));
  await upload;
  expect([await storage.get('formData'), await offline.waiting()]).toEqual([[closed, open], 0]);

  await TestBed.inject(OpenVisits).close(closed, checkOutStamp('Done', {}));
  expect(await offline.waiting()).toBe(1);
  const row = offline.sync.masters.find(({ key }) => key === 'OnlineCheckOutData');
  const download = row && offline.download(row);
  (await asked('vwlastcheckin.php')).flush('{"CNT":0}');
  await download;
  expect(await storage.get('formData')).toEqual([expect.objectContaining({ SNO_LOCAL: 1, CHECKOUTRMK: 'Done' })]);
  // The other visit has left the queue meanwhile. Its check-out must not get lost.
  await TestBed.inject(OpenVisits).close(open, checkOutStamp('Done', {}));
  expect(await offline.waiting()).toBe(2);
});

it('an open visit counts only once if the response to its upload was lost', async () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const [storage, visits] = [TestBed.inject(AppStorage), TestBed.inject(OpenVisits)];
  await leaveQueues(storage);
  await storage.set('formData', [{ SNO_LOCAL: 1767580000001, COUTDEVDT: '05-JAN-2026 9:30:00' }]);
  const VDATA = [{ SNO: '7', SNO_LOCAL: '1767580000001' }, { SNO: '8', SNO_LOCAL: '' }, { SNO: '9' }];
  await storage.set('OnlineCheckOutData', { CNT: 3, VDATA });
  expect((await visits.held(visits.queued())).map(({ SNO }) => SNO)).toEqual(['8', '9']);

  // The next start of a day names the days that were ended here, as the server doesn't know of their ends yet.
  for (const SNO of ['9', '8']) await visits.close({ SNO }, checkOutStamp('Done', {}));
  expect((await visits.held(visits.queued())).every(({ COUTDEVDT }) => COUTDEVDT)).toBe(true);
  const day = { PARTY: 'Head Office', FOLLOWACTION: 'ATTENDANCE' };
  await visits.startDay({ ...day, SNO_LOCAL: 1767580000002, dttm: getDtTmNew(Date.now()) });
  expect((await visits.queued()).at(-1)).toMatchObject({ SNO_LOCAL: 1767580000002, ENDED: ['9', '8'] });
  // The end of a forgotten day leaves the running one as it is.
  const forgotten = { ...day, SNO: '6', DT: '05-JAN-2026', DTTM: '05-JAN-2026 9:00' };
  expect((await visits.endDay(forgotten, checkOutStamp('Late', {})))?.status).toBe('Error');
});
