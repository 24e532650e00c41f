const day = 86_400_000;
const shown = at => {
  const [, month, date, year] = new Date(at).toDateString().split(' ');
  return `${date}-${month.toUpperCase()}-${year}`;
};

const followups = Array.from({ length: 10_000 }, (_, i) => ({
  SNO: String(i + 1),
  DT: shown(Date.now() - (i % 40) * day),
  CDAYS: String(i % 40),
  FOLLOWDT: shown(Date.now() + ((i * 7) % 90) * day),
  TARGET_DT: shown(Date.now() + 90 * day),
  REMARKS: `Call about the pump at gate ${i}`,
  PARTY: `Customer ${i % 900} & Sons`,
  USR: ['RAVI', 'AMIT', 'MEENA'][i % 3],
  ALLOCATE_TO: ['SUNIL', 'FARAH'][i % 2],
  FOLLOWACTION: 'CALL BACK',
  COMPLAINT_NO: `TSK-RAVI-${i}`,
  CHAT_COUNT: String(i % 4),
  PHONE: '9829011402',
}));

const parties = Array.from({ length: 50_000 }, (_, i) => ({
  PARTY: `Customer ${i} & Sons`,
  CODEC: String(i),
  STATION: 'Pune',
  STATE: 'Maharashtra',
  ADD1: `${i} Mill Road`,
  PHONE: `98${String(20000000 + i)}`,
  PERSON: 'Anil',
  EMAIL: `office${i}@example.com`,
  LATITUDE: '18.52',
  LONGITUDE: '73.85',
}));

/** Measures the time from the end of the last response until the first row of the list is drawn. */
const untilDrawn = () =>
  new Promise(done => {
    const look = () => {
      if (!document.querySelector('app-followup-rows tbody tr')) return requestAnimationFrame(look);
      const answer = performance.getEntriesByType('resource').findLast(({ name }) => /\/followup\w*\.php/.test(name));
      return requestAnimationFrame(() => done(performance.now() - answer.responseEnd));
    };
    look();
  });

/** Presses a column's heading, and measures the time until the list is sorted anew. */
const untilChanged = name =>
  new Promise(done => {
    const first = () => document.querySelector('app-followup-rows tbody tr:first-child')?.innerText;
    const [before, start] = [first(), performance.now()];
    [...document.querySelectorAll('app-followup-rows th button')].find(one => one.innerText.includes(name)).click();
    const look = () =>
      first() === before ? requestAnimationFrame(look) : requestAnimationFrame(() => done(performance.now() - start));
    look();
  });

const store = entries =>
  new Promise((done, failed) => {
    const opened = indexedDB.open('velmora');
    opened.onsuccess = () => {
      const change = opened.result.transaction('main', 'readwrite');
      for (const [key, value] of Object.entries(entries)) change.objectStore('main').put(value, key);
      change.oncomplete = () => done();
      change.onerror = failed;
    };
  });

/** Presses a button, and measures the time until the form is empty again. */
const untilSaved = name =>
  new Promise(done => {
    const start = performance.now();
    const party = document.querySelector('app-new-party-offline [name="name"]');
    [...document.querySelectorAll('app-new-party-offline button')].find(one => one.innerText.trim() === name).click();
    const look = () => (party.value ? setTimeout(look) : done(performance.now() - start));
    look();
  });

export async function run({ address, print, newPage, login }) {
  const desk = await newPage();
  await desk.setViewportSize({ width: 1440, height: 900 });
  await desk.route('**/followup*.php', route => route.fulfill({ json: { STATUS: 'success', DATA: followups } }));
  await login(desk, '161', 'admin');
  await desk.getByTitle('Followup').click();
  print('10,000 follow-ups from their answer to the first screen', await desk.evaluate(untilDrawn), 300, 'ms');
  // The first press sorts the earliest follow-ups to the top.
  await desk.getByRole('columnheader', { name: 'Followup' }).getByRole('button').click();
  print('10,000 follow-ups sorted', await desk.evaluate(untilChanged, 'Followup'), 100, 'ms');

  const phone = await newPage();
  await phone.context().grantPermissions(['geolocation']);
  await phone.context().setGeolocation({ latitude: 28.6139, longitude: 77.209 });
  await login(phone, '166', 'admin');
  await phone.waitForTimeout(2000);
  await phone.evaluate(store, { PARTYLIST: parties, STATIONSTATELIST: [{ STATION: 'Pune', STATE: 'Maharashtra' }] });
  await phone.goto(`${address}/new-party-offline`);
  const field = name => phone.locator(`app-new-party-offline [name="${name}"]`);
  await field('name').fill('New Party');
  await field('phone').fill('9829011402');
  await field('station').fill('Pune');
  await field('state').fill('Maharashtra');
  await phone.waitForTimeout(3000);
  print('a party saved offline beside 50,000', await phone.evaluate(untilSaved, 'Save'), 700, 'ms');

  await phone.getByRole('button', { name: 'Search Party' }).click();
  await phone.getByRole('searchbox').fill('Customer 49999');
  await phone.locator('app-partylist').getByRole('button', { name: 'Customer 49999' }).click();
  await phone.locator('app-partylist').waitFor({ state: 'detached' });
  await phone.waitForFunction(() => document.querySelector('app-new-party-offline [name="name"]').value);
  await phone.getByRole('button', { name: /^Location/ }).click();
  await phone.getByRole('button', { name: 'Move' }).click();
  await phone.getByText(/28\.6139/).waitFor();
  print('a party moved offline among 50,000', await phone.evaluate(untilSaved, 'Update'), 700, 'ms');
}
