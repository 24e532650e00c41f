import { expect, test } from '@playwright/test';
import { api, scriptsOf } from './login';

test('an agent sees the histories and places of own tasks only, an administrator all', async ({ request }) => {
  const [admin, ravi] = [await scriptsOf(request, 'ADMIN'), await scriptsOf(request, 'RAVI')];
  const all = (await admin.ask('dashboard_vpfo_complaint.php')).VISITS;
  const own = (await ravi.ask('dashboard_vpfo_complaint.php', { visituser: 'ALL' })).VISITS;
  expect(own.length).toBeGreaterThan(0);
  expect(own.length).toBeLessThan(all.length);
  const foreign = all.find((row: { SNO: string }) => !own.some(({ SNO }: { SNO: string }) => SNO === row.SNO));
  const asked = { party: foreign.PARTY, complaint_no: foreign.COMPLAINT_NO };
  expect((await admin.ask('dashboard_vpfo_complaint.php', asked)).VISITS).toHaveLength(1);
  expect((await ravi.ask('dashboard_vpfo_complaint.php', asked)).VISITS).toEqual([]);

  const places = await admin.ask('view_social_locations.php');
  const data = JSON.stringify(places.find(({ USR }: { USR: string }) => USR !== 'RAVI'));
  const named = await ravi.ask('save_social_party.php', { data, party: 'Kapoor', remarks: 'Here' });
  expect(named.STATUS).toBe('error');
});

test('a spreadsheet comes under a name of its own, a report as a PDF', async ({ request }) => {
  const { ask, connection } = await scriptsOf(request, 'RAVI');
  const data = JSON.stringify([{ DT: '05-JAN-2026', PARTY: 'Kapoor & Sons', REMARKS: '=1+1' }]);
  const names = [
    await ask('task_excel_with_pending.php', { data }),
    await ask('task_excel_with_pending.php', { data }),
  ];
  expect(names[0]).toMatch(/^[\w-]+\.xlsx$/);
  expect(names[0]).not.toBe(names[1]);
  const file = await request.get(`${api}download.php?file=${names[0]}`);
  expect(file.headers()['content-disposition']).toBe('attachment; filename="Report.xlsx"');
  expect((await file.body()).subarray(0, 2).toString()).toBe('PK');
  expect((await request.get(`${api}download.php?file=../server.json`)).status()).toBe(404);

  const small = { cnstr: connection.CNSTR, cnusr: connection.USR, t1data: data, filename: 'My Pendency' };
  const status = await request.post(`${api}taskStatus_excel.php`, { form: small });
  expect(await status.json()).toMatch(/^My_Pendency-\w+\.xlsx$/);
  expect((await request.post(`${api}taskStatus_excel.php`, { form: { t1data: data } })).status()).toBe(401);

  const report = await request.post('/dorvik/TCPDF/reports/dorvik_usrwisePdf.php', { form: { data1: data } });
  expect(report.headers()['content-type']).toBe('application/pdf');
  expect((await report.body()).subarray(0, 5).toString()).toBe('%PDF-');
});

test('notices reach the outbox as they were written', async ({ request }) => {
  const { ask } = await scriptsOf(request, 'RAVI');
  const MSG = 'R&D + 50% \n \nhttps://app/?id1=TSK-1&id2=RAVI';
  await ask('task_wmsg.php', { arr: JSON.stringify([{ NAME: 'RAVI', PHONE: '98 11', MSG }]) });
  const otp = { type: 'OTP', sendsms: 'Y', sendwhatsapp: 'N', phone: '9812', otp: '0457', complaint_no: 'COM-7' };
  expect(await ask('dorvik_sms.php', { data: JSON.stringify(otp) })).toEqual({ SMS: 'SUCCESS' });
  const outbox = await (await request.get('/outbox.json')).json();
  expect(outbox).toContainEqual(expect.objectContaining({ channel: 'whatsapp', to: '98 11', text: MSG }));
  expect(outbox).toContainEqual(
    expect.objectContaining({ channel: 'sms', to: '9812', text: expect.stringContaining('0457') }),
  );
});
