import { expect, Page, test } from '@playwright/test';
import { calendar, login, logout, pick, scriptsOf, tenants } from './login';

async function enter(page: Page, user: string, password: string): Promise<void> {
  await page.goto(`/login?id=${tenants.TASK}`);
  await page.getByLabel('Username').fill(user);
  await page.getByLabel('Password').fill(password);
  await page.getByRole('button', { name: 'Login' }).click();
  await expect(page).toHaveURL(/new-task-in/);
}

test('an administrator makes an account; its user logs in, changes the password, and logs in again', async ({
  page,
}) => {
  test.slow();
  await login(page, tenants.TASK, 'admin');
  await page.goto('/addusr');
  await pick(page, 'Northwind Facilities');
  await page.getByLabel('Username').fill('Zara');
  await page.getByLabel('Password').fill('a&b');
  for (const date of ['Active Date', 'Expiry Date']) {
    await page.getByRole('button', { name: date }).click();
    const days = (await calendar(page)).locator('button:not([disabled])').filter({ hasText: /^\d+$/ });
    await (date === 'Active Date' ? days.first() : days.last()).click();
  }
  await page.getByLabel('Contact No.').fill('123');
  await page.getByLabel('Active', { exact: true }).check();
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Contact No. should be 10 digits.')).toBeVisible();
  await page.getByLabel('Contact No.').fill('9811000000');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('User Created Successfully')).toBeVisible();
  await logout(page);

  await enter(page, 'zara', 'a&b');
  await page.goto('/resetpwd');
  await page.getByLabel('Enter new Password').fill('c+d%');
  await page.getByLabel('Confirm Password').fill('C+D%');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Password changed successfully.')).toBeVisible();
  await logout(page);
  await enter(page, 'zara', 'c+d%');
});

test('a failed save offers Retry only while the page still shows the same form', async ({ page, context }) => {
  await login(page, tenants.TASK, 'admin');
  await page.goto('/resetpwd');
  await page.getByRole('button', { name: 'Change Password' }).click();
  await page.getByRole('button', { name: 'Enter Name' }).click();
  await pick(page, 'FARAH');
  await page.getByLabel('Enter new Password').fill('c+d%');
  await page.getByLabel('Confirm Password').fill('c+d%');
  await context.setOffline(true);
  await page.getByRole('button', { name: 'Save' }).click();
  const retry = page.getByRole('button', { name: 'Retry' });
  await expect(retry).toBeVisible();
  // A retry would now change the administrator's own password.
  await page.getByRole('button', { name: 'Edit Info.' }).click();
  await expect(retry).toHaveCount(0);
  await page.getByRole('button', { name: 'Ok', exact: true }).click();
  await expect(page.getByText('Internet not connected')).toHaveCount(0);
});

test("a sub-admin sees a mapped user's tasks until the user is removed", async ({ page, request }) => {
  const { ask } = await scriptsOf(request, 'MEENA');
  const found = async (): Promise<boolean> => {
    const { DATA } = (await ask('unvSearch_new.php', { search: '' })) as { DATA: Record<string, string>[] };
    return DATA.some(row => [row.USR, row.ALLOCATE_TO].every(name => name === 'FARAH'));
  };
  expect(await found()).toBe(false);

  await login(page, tenants.TASK, 'admin');
  await page.goto('/usermarking');
  await page.getByRole('button', { name: 'Mark Users' }).click();
  await page.getByRole('button', { name: 'Subadmin', exact: true }).click();
  await pick(page, 'MEENA');
  await page.getByRole('button', { name: 'Users', exact: true }).click();
  await pick(page, 'FARAH');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Saved Successfully.')).toBeVisible();
  expect(await found()).toBe(true);

  await page.getByRole('button', { name: 'Mapped users' }).click();
  await page.getByRole('row', { name: 'MEENA' }).click();
  // Back closes the list of her users, not the page.
  await page.locator('app-bar').getByRole('button', { name: 'Back' }).click();
  await page.getByRole('row', { name: 'MEENA' }).click();
  await page.getByLabel('FARAH').uncheck();
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Updated Successfully.')).toBeVisible();
  expect(await found()).toBe(false);
});

test("a changed phone number updates the WhatsApp number, and a save keeps colleagues' changes and text typed meanwhile", async ({
  page,
  request,
}) => {
  await login(page, tenants.COMPLAINT, 'admin');
  await page.goto('/usermarking');
  const mail = page.getByLabel('Mail of LEELA');
  await page.getByLabel('Phone of LEELA').fill('9811077001');
  // A colleague changes another row after the page has loaded it.
  const { ask } = await scriptsOf(request, 'ADMIN', tenants.COMPLAINT);
  const { DATA } = (await ask('subadmin.php', { type: 'VIEW' })) as { DATA: Record<string, string>[] };
  const [other] = DATA.filter(({ USR }) => USR !== 'LEELA');
  await ask('subadmin.php', { type: 'SAVE_SUBADMIN', data: JSON.stringify([{ ...other, OTHREG: 'i@hill.example' }]) });
  await page.route('**/*', async route => {
    if (!route.request().postData()?.includes('type=SAVE_SUBADMIN')) return route.continue();
    const answer = await route.fetch();
    await page.route(
      '**/*',
      async late => {
        await mail.fill('leela@lake.example');
        await late.continue();
      },
      { times: 1 },
    );
    await route.fulfill({ response: answer });
  });
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByLabel('Whatsapp of LEELA')).toHaveValue('9811077001');
  await expect(page.getByLabel(`Mail of ${other.USR}`)).toHaveValue('i@hill.example');
  await expect(mail).toHaveValue('leela@lake.example');

  // The response with the list, requested after this save, only arrives after the next save, whose changes it lacks.
  let late: (() => Promise<void>) | undefined;
  let saves = 0;
  await page.route('**/*', async route => {
    const body = route.request().postData() ?? '';
    if (body.includes('type=SAVE_SUBADMIN')) saves++;
    if (late || !saves || !body.includes('type=VIEW&')) return route.continue();
    const response = await route.fetch();
    late = () => route.fulfill({ response });
  });
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.poll(() => !!late).toBe(true);
  await mail.fill('leela@hill.example');
  const list = page.waitForResponse(answer => saves === 2 && !!answer.request().postData()?.includes('type=VIEW&'));
  await page.getByRole('button', { name: 'Save' }).click();
  await list;
  await late?.();
  await page.waitForTimeout(500);
  await expect(mail).toHaveValue('leela@hill.example');
});

test('the Back arrow returns within a page first, also if the page was opened by its address', async ({ page }) => {
  await login(page, tenants.MARKETING, 'admin');
  await page.goto('/partymarking');
  await page.getByRole('button', { name: 'All users' }).click();
  const users = page.locator('tbody tr');
  await users.first().click();
  await expect(users).toHaveCount(0);
  const back = page.locator('app-bar').getByRole('button', { name: 'Back' });
  await back.click();
  await expect(users).not.toHaveCount(0);
  await back.click();
  await expect(page).toHaveURL(/new-task-in/);
});

test('an administrator saves only the fields they changed, so a closed account stays closed', async ({
  page,
  request,
}) => {
  const { ask, connection } = await scriptsOf(request, 'admin');
  const [company] = (await ask('createUser.php', { mode: 'COMPANY' })).DATA as Record<string, string>[];
  const keeper = { CNSTR: Buffer.from(company['CONNSTR']).toString('base64'), USR: connection.USR };
  const dates = { activedt: '01-JAN-2026', expdt: '31-DEC-2035' };
  const keep = (mode: string, own: object): Promise<unknown> =>
    ask('createUser.php', {
      ...keeper,
      mode,
      data: JSON.stringify({ usr: 'NILA', ...dates, agent_dealer: 'AGENT', phone: '', ...own }),
    });
  await keep('SAVE', { pwd: 'demo123', activeyn: 'Y' });

  await login(page, tenants.TASK, 'admin');
  await page.goto('/addusr');
  await pick(page, 'Northwind Facilities');
  await page.getByRole('button', { name: 'Search' }).click();
  await pick(page, 'NILA');
  await expect(page.getByLabel('Username')).toHaveValue('NILA');
  await keep('MODIFY', { pwd: Buffer.from('unchanged/NILA').toString('base64'), activeyn: 'N' });

  const phone = `981100007${test.info().retry}`;
  await page.getByLabel('Contact No.').fill(phone);
  await page.locator('app-addusr').getByRole('button', { name: 'Back' }).click();
  await page.locator('ion-alert').getByRole('button', { name: 'Stay' }).click();
  // A reload asks, too, with the browser's own question.
  const asked: string[] = [];
  page.on('dialog', dialog => {
    asked.push(dialog.type());
    void dialog.dismiss();
  });
  void page.reload().catch(() => undefined);
  await expect.poll(() => asked).toEqual(['beforeunload']);
  await page.getByRole('button', { name: 'Update' }).click();
  await expect(page.getByText('User updated Successfully')).toBeVisible();
  const stored = async () => {
    const { DATA } = await ask('createUser.php', { mode: 'VIEW' });
    return DATA.find(({ USR }: { USR: string }) => USR === 'NILA');
  };
  expect(await stored()).toMatchObject({ ACTIVEYN: 'N', PHONE: phone });

  // The account is activated, but the response gets lost, and a colleague closes the account again. After it is called
  // up anew, it can be activated once more.
  const open = async (isFilled: boolean): Promise<void> => {
    await page.getByRole('button', { name: 'Search' }).click();
    await pick(page, 'NILA');
    if (isFilled) await page.getByRole('button', { name: 'Leave' }).click();
    await expect(page.getByLabel('Active', { exact: true })).not.toBeChecked();
    await page.getByLabel('Active', { exact: true }).check();
    await page.getByRole('button', { name: 'Update' }).click();
  };
  const isSave = (body: string | null): boolean => !!body?.includes('mode=MODIFY');
  await page.route('**/createUser.php', async route => {
    if (!isSave(route.request().postData())) return route.continue();
    await route.fetch();
    await route.abort();
  });
  await Promise.all([page.waitForEvent('requestfailed'), open(false)]);
  await page.unrouteAll();
  await keep('MODIFY', { pwd: Buffer.from('unchanged/NILA').toString('base64'), activeyn: 'N' });
  await open(true);
  await expect.poll(async () => (await stored()).ACTIVEYN).toBe('Y');

  // A tap on a phone number doesn't count as leaving the page. This comes last, because some browsers then ask over the
  // page which app to open.
  await page.getByLabel('Username').fill('SOMEBODY');
  await page.evaluate(() => {
    const phone = Object.assign(document.createElement('a'), { href: 'tel:9811000077' });
    document.body.append(phone);
    phone.click();
    phone.remove();
  });
  expect(asked).toEqual(['beforeunload']);
});

test('a video that an administrator adds is in the list without opening the page again', async ({ page }) => {
  await login(page, tenants.TASK, 'admin');
  await page.goto('/helplead');
  await page.getByLabel('App Type').selectOption('TASK');
  await page.getByLabel('Description').fill('How to check in');
  await page.getByLabel('You Tube Link').fill('https://videos.example/check-in');
  await page.getByRole('button', { name: 'Save' }).click();
  await page.getByRole('button', { name: 'View Video' }).click();
  await expect(page.getByText('How to check in')).toBeVisible();
});
