import { idle } from './idle';

it('gives each caller its own idle period, within two seconds', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const asked: { run: () => void; timeout?: number }[] = [];
  vi.stubGlobal('requestIdleCallback', (run: () => void, options: IdleRequestOptions) =>
    asked.push({ run, timeout: options.timeout }),
  );
  const started: string[] = [];
  for (const name of ['tasks', 'reminders', 'team']) void idle().then(() => started.push(name));
  for (const expected of [['tasks'], ['tasks', 'reminders'], ['tasks', 'reminders', 'team']]) {
    await vi.waitFor(() => expect(asked).toHaveLength(expected.length));
    vi.setSystemTime(Date.now() + 1500);
    asked.at(-1)?.run();
    await vi.waitFor(() => expect(started).toEqual(expected));
  }
  const [first = 0, second = 0, third] = asked.map(({ timeout }) => timeout);
  expect([first <= 2000, second <= 500, third]).toEqual([true, true, 1]);
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
