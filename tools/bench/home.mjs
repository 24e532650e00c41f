const manyTasks = () =>
  Array.from({ length: 5000 }, (_, i) => ({
    SNO: String(i + 1),
    COMPLAINT_NO: `TSK-AMIT-${i + 1}`,
    PARTY: `Kapoor Traders ${i % 300}`,
    REMARKS: `${['Fix pump at west gate', 'Collect pending cheque', 'Send quotation for 40 pcs'][i % 3]} ${i}`,
    USR: ['AMIT', 'MEENA', 'SUNIL'][i % 3],
    ALLOCATE_TO: 'RAVI',
    DT: '05-JAN-2026',
    DAY: 'Monday',
    FOLLOWUPDT: `${String((i % 28) + 1).padStart(2, '0')}-JAN-2026`,
    FOLLOWACTION: 'TASK',
    UNREAD: '0',
  }));

/** Measures the time from the end of the response until its first rows are laid out. */
const firstScreen = page =>
  page.evaluate(
    () =>
      new Promise(done => {
        const look = () => {
          const row = document.querySelector('app-task-list button');
          if (!row?.offsetHeight) return requestAnimationFrame(look);
          const answer = performance
            .getEntriesByType('resource')
            .findLast(({ name }) => name.endsWith('task_detail.php'));
          return done(performance.now() - answer.responseEnd);
        };
        look();
      }),
  );

/** Measures the work of one keystroke: its handlers, and drawing the rows in the next frame without the wait for it. */
const keystroke = (page, text) =>
  page.evaluate(typed => {
    const input = document.querySelector('input[type="search"]');
    input.value = typed;
    const start = performance.now();
    input.dispatchEvent(new Event('input', { bubbles: true }));
    const handled = performance.now() - start;
    return new Promise(done =>
      requestAnimationFrame(frame => {
        void document.querySelector('app-task-list').offsetHeight;
        done(handled + Math.max(0, performance.now() - frame));
      }),
    );
  }, text);

export async function run({ print, newPage, login }) {
  const page = await newPage();
  const tasks = JSON.stringify({ DATA: manyTasks() });
  await page.route('**/task_detail.php', route => route.fulfill({ contentType: 'application/json', body: tasks }));
  await login(page);
  await page.getByLabel('Filter').selectOption('ALL');
  print('5,000 tasks: first screen after the answer', await firstScreen(page), 300, 'ms');

  await page.waitForTimeout(500);
  const texts = ['p', 'pu', 'pum', 'pump', 'pump 1', 'pump', 'cheque', 'c', ''];
  const best = Object.fromEntries(texts.map(text => [text, Infinity]));
  for (let round = 0; round < 5; round++) {
    for (const text of texts) best[text] = Math.min(best[text], await keystroke(page, text));
  }
  print('5,000 tasks: slowest keystroke of a search, each at its best', Math.max(...Object.values(best)), 16, 'ms');

  const scrolled = () =>
    page.evaluate(
      async () => (await document.querySelector('app-new-task-in ion-content').getScrollElement()).scrollTop,
    );
  await page.evaluate(async () => {
    (await document.querySelector('app-new-task-in ion-content').getScrollElement()).scrollTop = 6000;
  });
  await page.waitForTimeout(300);
  const before = await scrolled();
  const answered = page.waitForResponse('**/task_detail.php');
  await page.evaluate(() => document.querySelector('app-home-header .refresh').click());
  await answered;
  await page.waitForTimeout(500);
  print(
    `5,000 tasks: a refresh moves the list, scrolled to ${before},`,
    Math.abs((await scrolled()) - before),
    0,
    'px',
  );
  await page.close();
}
