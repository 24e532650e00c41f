import { newLocalNumber } from './local-number';
import { SaveKey } from './save-key';
import { AppStorage } from './storage';

it('keeps the key until the form is saved', () => {
  const key = new SaveKey();
  const first = key.pair;
  expect([first, key.pair]).toEqual([expect.stringMatching(/^&SAVE_KEY=\w{24}$/), first]);
  key.renew();
  expect(key.pair).not.toBe(first);
});

it('uses one key per record, also after a return from the camera', () => {
  const key = new SaveKey();
  const start = key.pairFor('ATTENDANCE', 'Head Office');
  expect(key.pairFor('ATTENDANCE', 'Head Office')).toBe(start);
  const kept = JSON.parse(JSON.stringify(key));
  const visit = key.pairFor('VISIT AGAIN', 'Head Office');
  expect(visit).not.toBe(start);
  const back = new SaveKey();
  back.resume(kept);
  expect(back.pairFor('ATTENDANCE', 'Head Office')).toBe(start);
  back.renew();
  expect(back.pairFor('ATTENDANCE', 'Head Office')).not.toBe(start);
});

it('gives unique local numbers within a millisecond, across tabs and logouts', async () => {
  // Far in the future, because other test files share the storage and may still be storing lower numbers.
  const now = Date.UTC(2100, 0);
  vi.spyOn(Date, 'now').mockReturnValue(now);
  const tabs = [new AppStorage(), new AppStorage()];
  const given = await Promise.all([...tabs, ...tabs].map(newLocalNumber));
  await tabs[0].clear();
  given.push(await newLocalNumber(tabs[1]));
  expect(given).toEqual([0, 1, 2, 3, 4].map(place => now + place));
  vi.restoreAllMocks();
});
