import { manyParties } from './start.mjs';

const people = ['AMIT', 'SUNIL', 'MEENA'];

/** Two hundred projects of ten milestones each, in every state. */
const manyProjects = () =>
  Array.from({ length: 200 }, (_, p) => ({
    SPROTYPE: `Riverside Office Tower ${p}`,
    CREATION_DATE: '05-JAN-2026',
    DATA: Array.from({ length: 10 }, (_, m) => ({
      SNO: `${p}-${m}`,
      COMPLAINT_NO: `RT${p}-CIVIL-${m}`,
      NAME: `${['Site survey', 'Foundation laid', 'Fire doors', 'Roof'][m % 4]} ${m}`,
      ALLOCATE_TO: people[m % 3],
      P_USR: m % 2 ? people[m % 3] : 'RAVI',
      DT: `${String((m % 28) + 1).padStart(2, '0')}-MAR-2026`,
      ALLOC_DATE: '05-JAN-2026',
      TARGET_DATE: '20-MAR-2026',
      DAYS: 10 - m,
      OVERDAYS: 0,
      FOLLOWACTION: m % 5 === 4 ? 'CLOSE' : 'MEETING',
      FOLLOWUPDT: '20-MAR-2026',
      FOLLOWDT: '20-MAR-2026',
      REMARKS: 'Second pour is planned for Friday',
      PARTY: `Riverside Office Tower ${p}`,
    })),
  }));

/** Runs an action, and measures the time until the element is laid out and the thread is free again. */
const until = (page, act, selector) =>
  page.evaluate(
    async ([code, wanted]) => {
      const start = performance.now();
      new Function(code)();
      await new Promise(requestAnimationFrame);
      while (!document.querySelector(wanted)?.offsetHeight) await new Promise(requestAnimationFrame);
      return performance.now() - start;
    },
    [act, selector],
  );

const type = text =>
  `const field = document.querySelector('app-viewprojectstatus input[type=search]');
   field.value = '${text}'; field.dispatchEvent(new Event('input', { bubbles: true }));`;

export async function run({ address, print, newPage, login }) {
  const page = await newPage();
  await page.setViewportSize({ width: 1440, height: 900 });
  const answer = JSON.stringify(manyProjects());
  await page.route('**/projectstatus.php', route => route.fulfill({ contentType: 'application/json', body: answer }));
  await login(page, '163', 'admin');
  await page.goto(`${address}/viewprojectstatus`);
  const table = await page.evaluate(async () => {
    while (!document.querySelector('app-project-table .ref')?.offsetHeight) await new Promise(requestAnimationFrame);
    const [entry] = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('projectstatus.php'));
    return performance.now() - entry.responseEnd;
  });
  print('2,000 milestones: the table after the answer', table, 300, 'ms');

  await page.waitForTimeout(1000);
  const cards = `document.querySelector('app-viewprojectstatus [role=switch]').click()`;
  print('2,000 milestones: cards', await until(page, cards, 'app-project-columns article'), 200, 'ms');
  await page.waitForTimeout(500);
  print('2,000 milestones: a search', await until(page, type('roof'), 'app-project-columns article'), 200, 'ms');
  await page.waitForTimeout(500);
  print('2,000 milestones: all of them again', await until(page, type(''), 'app-project-columns article'), 200, 'ms');
  await page.waitForTimeout(1000);

  await page.evaluate(() => {
    window.longest = 0;
    new PerformanceObserver(list => {
      for (const { duration } of list.getEntries()) window.longest = Math.max(window.longest, duration);
    }).observe({ type: 'longtask' });
  });
  const place = await page.locator('.doing article').first().boundingBox();
  await page.mouse.move(place.x + 60, place.y + place.height - 12);
  await page.mouse.down();
  for (let step = 1; step <= 40; step++) await page.mouse.move(place.x + 60 + step * 8, place.y + step * 5);
  print(
    '2,000 milestones: the longest task while a card is dragged',
    await page.evaluate(() => window.longest),
    50,
    'ms',
  );
  await page.close();

  const form = await newPage();
  await form.route('**/devparty.php', route => route.fulfill({ json: { data: manyParties() } }));
  await login(form, '162', 'meena');
  await form.waitForTimeout(3000);
  await form.goto(`${address}/login`);
  await form.waitForURL(/new-task-in/);
  await form.waitForTimeout(2000);
  const open = `history.pushState({}, '', '/complaint-in'); dispatchEvent(new PopStateEvent('popstate'));`;
  print('50,000 parties: the complaint page takes input', await until(form, open, '#txtremarks'), 300, 'ms');
  await form.close();
}
