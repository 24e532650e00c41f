const two = number => String(number).padStart(2, '0');

/**
 * Answers with three months of visits by a hundred people. It runs in the page, because sending it such a large
 * response would take longer than what is measured.
 */
function answerInPage() {
  const two = number => String(number).padStart(2, '0');
  const people = Array.from({ length: 100 }, (_, i) => `USER${i + 1}`);
  const months = ['JAN', 'FEB', 'MAR'];
  const VISITS = Array.from({ length: 100_000 }, (_, i) => ({
    SNO: String(i + 1),
    USR: people[i % 100],
    DT: `${two((Math.floor(i / 100) % 28) + 1)}-${months[Math.floor(i / 33_334)]}-2026`,
    PARTY: `Kapoor Traders ${i % 300}`,
    REMARKS: 'Wants a quotation for 40 pcs',
    FOLLOWUPACTION: 'CALL BACK',
    LATITUDE: '28.61',
    LONGITUDE: '77.2',
  }));
  const days = {};
  for (const { USR, DT } of VISITS) days[`${USR}/${DT}`] = (days[`${USR}/${DT}`] ?? 0) + 1;
  const body = JSON.stringify({
    STATUS: 'success',
    USRWISECOUNT: people.map(FDO => ({ FDO, CNT: 1000 })),
    DATEUSRWISECOUNT: Object.entries(days).map(([key, CNT]) => {
      const [FDO, FMTDT] = key.split('/');
      return { FDO, FMTDT, CNT };
    }),
    VISITS,
  });
  // The bytes of a blob arrive in pieces, as they do from a network.
  const bytes = new Blob([body]);
  const ask = globalThis.fetch;
  globalThis.fetch = (address, options) => {
    if (!String(address).endsWith('dashboard_vpfo_complaint.php')) return ask(address, options);
    const answer = new Response(bytes, { headers: { 'content-type': 'application/json' } });
    globalThis.answered = performance.now();
    return Promise.resolve(answer);
  };
}

/** A day with 60 visits whose distances are stored already. */
const day = () =>
  Array.from({ length: 60 }, (_, i) => ({
    SNO: String(i + 1),
    USR: 'USER50',
    DT: '05-MAR-2026',
    DTTM: `05-MAR-2026 ${8 + Math.floor(i / 6)}:${two((i % 6) * 10)}`,
    PARTY: `Kapoor Traders ${i}`,
    LATITUDE: String(28.6 + i / 1000),
    LONGITUDE: String(77.2 + (i % 7) / 1000),
    DIST_MTR: '900',
  }));

/** Measures the time until an element is laid out. `act` is the selector of another one, which is clicked first. */
const until = (page, selector, act) =>
  page.evaluate(
    ([wanted, clicked]) =>
      new Promise(done => {
        const start = performance.now();
        if (clicked) document.querySelector(clicked).click();
        const look = () => {
          const past = performance.now() - start;
          // An element that never appears counts as a miss. The bench must not wait for it forever.
          const isOver = past > 30_000 || document.querySelector(wanted)?.getClientRects().length;
          return isOver ? done(past) : requestAnimationFrame(look);
        };
        requestAnimationFrame(look);
      }),
    [selector, act],
  );

const open = (page, path) =>
  page.evaluate(to => {
    history.pushState({}, '', to);
    dispatchEvent(new PopStateEvent('popstate', { state: {} }));
  }, path);

export async function run({ print, newPage, login }) {
  const page = await newPage();
  await page.setViewportSize({ width: 1440, height: 900 });
  await login(page, '164', 'admin');
  await page.evaluate(answerInPage);
  await page.waitForTimeout(1000);
  await page.evaluate(() => {
    globalThis.longest = 0;
    new PerformanceObserver(list => {
      for (const { duration } of list.getEntries()) globalThis.longest = Math.max(globalThis.longest, duration);
    }).observe({ type: 'longtask' });
  });
  await open(page, '/vodash');
  await page.waitForSelector('app-vodash canvas');
  const shown = await page.evaluate(() => performance.now() - globalThis.answered);
  print('100,000 visits: chart and tables after the answer', shown, 1000, 'ms');
  await page.waitForTimeout(1000);
  const other = 'app-count-table:first-child .lines button:nth-child(50)';
  print('100,000 visits: another user', await until(page, `${other}.chosen`, other), 200, 'ms');
  const first = 'app-count-table:last-child .lines button';
  print(
    '100,000 visits: from a day to its entries',
    await until(page, 'app-partylist input[type="search"]', first),
    200,
    'ms',
  );
  await page.waitForTimeout(500);
  print('100,000 visits: longest task', await page.evaluate(() => globalThis.longest), 300, 'ms');

  const days = [{ DATE: '05-MAR-2026', DT1: '05-MAR-2026', TOTAL_DISTANCE: '54 km' }];
  const answers = {
    'userAttendReport.php': { STATUS: 'success', DATA: [{ USER: 'USER50', USERDET: days }] },
    'vstconsole.php': { VISITS: day() },
  };
  for (const [script, json] of Object.entries(answers))
    await page.route(`**/${script}`, route => route.fulfill({ json }));
  await open(page, '/vodashdet');
  await page
    .getByRole('button', { name: /^Attendance/ })
    .first()
    .click();
  await page.waitForSelector('[title="Distance Map"]');
  // Opening the first map also downloads its page, so only the second one is measured.
  await until(page, '.map-sketch .pin:nth-of-type(60)', '[title="Distance Map"]');
  await page.goBack();
  await page.waitForSelector('[title="Distance Map"]');
  await page.waitForTimeout(500);
  const map = await until(page, '.map-sketch .pin:nth-of-type(60)', '[title="Distance Map"]');
  print('60 visits with stored distances on the map', map, 300, 'ms');
  await page.close();
}
