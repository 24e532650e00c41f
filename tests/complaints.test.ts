import { expect, Page, test } from '@playwright/test';
import { login, tenants } from './login';

const press = (page: Page, name: string | RegExp): Promise<void> =>
  page.getByRole('button', { name, exact: true }).click();
const pick = (page: Page, text: string): Promise<void> =>
  page.locator('app-partylist').getByText(text, { exact: true }).first().click();

interface Message {
  channel: string;
  to: string;
  text: string;
}
const outbox = async (page: Page): Promise<Message[]> =>
  (await (await page.request.get('/outbox.json')).json()) as Message[];

/** The newest message that holds the text, once it was sent. */
async function sent(page: Page, text: string): Promise<string> {
  const found = async () => (await outbox(page)).find(message => message.text.includes(text));
  await expect.poll(found).toBeDefined();
  return (await found())?.text ?? '';
}

test.use({ actionTimeout: 15_000 });
test.slow();

test('a complaint goes from the call to the rating of its customer', async ({ page, browser }) => {
  const remark = "It drips on O'Brien's floor & carpet";
  await login(page, tenants.COMPLAINT, 'meena');
  await page.goto('/complaint-in');
  await press(page, 'Save');
  await expect(page.getByText('Please select Party.')).toBeVisible();
  await press(page, /^Select Party/);
  await page.getByRole('searchbox').fill('Lotus');
  await pick(page, 'Lotus Traders');
  await press(page, /^Current Call Type/);
  await pick(page, 'Complaint');
  const number = (await page.getByLabel('Call No').innerText()).trim();
  expect(number).toMatch(/^COM-MEENA-\d+$/);
  await press(page, /^Allocate To/);
  await pick(page, 'AMIT');
  await page.getByLabel('Complaint & Remarks').fill(remark);
  await press(page, /^Action/);
  await pick(page, 'CALL BACK');
  await press(page, 'Save');
  await expect(page.getByText('Product is missing.')).toBeVisible();
  await press(page, /Product/);
  await pick(page, 'Water purifier');
  await page.getByLabel('Problem').fill("Seal of O'Brien, 2 mm");
  await press(page, 'Done');
  const refusal = { STATUS: 'ERROR', MESSAGE: 'The details were refused.' };
  await page.route('**/saveVisit_detail.php', route => route.fulfill({ json: refusal }), { times: 1 });
  await press(page, 'Save');
  await expect(page.getByText(refusal.MESSAGE)).toBeVisible();
  await press(page, 'Save');
  await expect(page.getByText('Saved Successfully.')).toBeVisible();
  await expect(page).not.toHaveURL(/complaint-in/);
  const code = /\d{6}/.exec(await sent(page, `is the code that closes complaint ${number}`))?.[0] ?? '';
  await sent(page, `[VEL] \nAlloted ${number} to AMIT Dated`);

  const technician = await (await browser.newContext()).newPage();
  await login(technician, tenants.COMPLAINT, 'amit');
  await technician.goto('/complaint-in');
  await technician.getByRole('searchbox').fill(number);
  await technician.locator('app-partylist').getByRole('button', { name: number }).click();
  await expect(technician.getByText(remark)).toBeVisible();
  await technician.getByRole('tab', { name: 'Detail' }).click();
  await expect(technician.getByText("Seal of O'Brien, 2 mm")).toBeVisible();
  await press(technician, /Work done/);
  await pick(technician, 'Part replaced');
  await press(technician, 'Done');
  await technician.getByLabel('Complaint & Remarks').fill('New seal');
  await press(technician, /^Action/);
  await pick(technician, 'CLOSE');
  await press(technician, 'Save');
  await technician.getByLabel('Enter OTP').fill('000000');
  await press(technician, 'Submit');
  await expect(technician.getByText('Invalid OTP.')).toBeVisible();
  await technician.getByLabel('Enter OTP').fill(code);
  await press(technician, 'Submit');
  await expect(technician).not.toHaveURL(/complaint-in/);

  const link = /http\S+/.exec(await sent(page, `complaint ${number} has been closed`))?.[0] ?? '';
  const customer = await (await browser.newContext()).newPage();
  await customer.goto(link);
  await expect(customer.getByRole('heading', { name: 'Lotus Traders' })).toBeVisible();
  await press(customer, '8 of 10');
  await expect(customer.getByText('Please Enter Collected Amount and Provide feedback')).toBeVisible();
  await customer.getByLabel('Collected Amount').fill('0');
  await press(customer, '8 of 10');
  await press(customer, 'OK');
  await customer.reload();
  await expect(customer.locator('.stars .given')).toHaveCount(8);
});

test('the working day is begun from the complaint page', async ({ page }) => {
  await login(page, tenants.COMPLAINT, 'meena');
  await page.goto('/complaint-in');
  await press(page, 'Attendance');
  await press(page, 'Start Day');
  await expect(page.getByText('Attendance marked successfully')).toBeVisible();
  await page.goto('/complaint-in');
  await press(page, 'Attendance');
  await expect(page.getByText(/Attendance marked at \d/)).toBeVisible();
  await expect(page.getByRole('button', { name: 'End Day' })).toBeVisible();
});
