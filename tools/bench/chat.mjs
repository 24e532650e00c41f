const texts = [
  'Spare part is in stock, I can be there at four.',
  'Good. Please send a photo when it runs.',
  'ok',
  'The customer asks for the short form, one page only. Freight & packing are extra, and the dealer wants to see the old seal before he signs anything.',
];

/** A conversation of two months. */
const longThread = task =>
  Array.from({ length: 50 }, (_, day) => ({
    dt: `${String((day % 28) + 1).padStart(2, '0')}-${day < 28 ? 'OCT' : 'NOV'}-2026`,
    days: 'Monday',
    data: Array.from({ length: 40 }, (_, i) => ({
      SNO: String(day * 40 + i + 1),
      CALLNO: task,
      FROM_USR: ['RAVI', 'AMIT', 'MEENA'][i % 3],
      REMARK: i % 20 ? texts[i % 4] : 'Bring the <b>blue</b> filter.',
      ENTRYTM: '09:12 AM',
      TAG_PREFIX: i % 10 ? '' : `AMIT\r\n${texts[0]}`,
      TAG_PREFIX_SNO: '1',
      ALL_READ: 'Y',
      TASK_SNO: '1',
    })),
  }));

export async function run({ print, newPage, login }) {
  const page = await newPage();
  await page.route('**/chatdet.php', route => route.fulfill({ json: longThread('TSK-RAVI-1') }));
  await login(page);
  const times = [];
  for (let i = 0; i < 3; i++) {
    await page.locator('app-day-grid button.task').first().click();
    times.push(await page.evaluate(untilLastMessage));
    await page.locator('app-chat ion-header button').first().click();
    await page.locator('app-chat').waitFor({ state: 'detached' });
  }
  print('a thread of 2,000 messages from its answer to its last message', Math.max(...times), 300, 'ms');
}

/** Measures the time from the end of the response until the last message is drawn where the user sees it. */
const untilLastMessage = () =>
  new Promise(done => {
    const look = () => {
      const last = document.querySelector('app-chat article[data-sno="2000"]')?.getBoundingClientRect();
      if (!last || last.bottom > innerHeight || last.top < 0) return requestAnimationFrame(look);
      const answer = performance.getEntriesByType('resource').findLast(({ name }) => name.endsWith('chatdet.php'));
      return requestAnimationFrame(() => done(performance.now() - answer.responseEnd));
    };
    look();
  });
