import { ChildProcess, spawn, spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { Disk } from './disk';

const folder = mkdtempSync(join(tmpdir(), 'velmora-'));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

it('keeps all confirmed uploads if it is killed, and lets no second server use its data', async () => {
  mkdirSync(join(folder, 'dist'));
  const port = 20000 + (process.pid % 20000);
  // A single process in the group of the test run, so that it ends with an interrupted run.
  const program = ['--import', resolve('node_modules/tsx/dist/loader.mjs'), resolve('server/main.ts')];
  const start = async (): Promise<ChildProcess> => {
    const server = spawn('node', program, { cwd: folder, env: { ...process.env, PORT: String(port) } });
    await new Promise(ready => server.stdout?.on('data', text => String(text).includes('ready') && ready(undefined)));
    return server;
  };
  const kill = (server: ChildProcess): Promise<unknown> => {
    const ended = new Promise(done => server.on('exit', done));
    server.kill('SIGKILL');
    return ended;
  };
  const ask = async (script: string, form: Record<string, string>) =>
    (
      await fetch(`http://localhost:${port}/tesmar/api/${script}`, { method: 'POST', body: new URLSearchParams(form) })
    ).json();

  let server = await start();
  try {
    const LGPWD = Buffer.from('demo123').toString('base64');
    const [{ connstr, connusr }] = await ask('lgwebdlr.php', { S: '166', LGUSR: 'SUNIL', LGPWD });
    const connection = { CNSTR: connstr, USR: connusr };
    const visit = { PARTY: 'Adel Traders', DT: '05-JAN-2026', dttm: '05-JAN-2026 9:07', IMG: 'aGVsbG8=' };
    const visits = [null, ...Array.from({ length: 100 }, (_, place) => ({ ...visit, SNO_LOCAL: place + 1 }))];
    const { message } = await ask('visitat_receipt_offline.php', { ...connection, data: JSON.stringify(visits) });
    for (const reset of [[], ['--reset']]) {
      const { status, stderr } = spawnSync('node', [...program, ...reset], { cwd: folder, encoding: 'utf8' });
      expect([status, stderr]).toEqual([1, 'A server is running on this demo data. Stop it first.\n']);
    }
    await kill(server);
    expect(message).toBe('100 of 101 Check-ins saved');
    server = await start();
    const { VDATA } = await ask('vwlastcheckin.php', connection);
    const sent = VDATA.filter(({ SNO_LOCAL }: { SNO_LOCAL?: string }) => SNO_LOCAL);
    expect(sent).toHaveLength(100);
    const picture = await fetch(`http://localhost:${port}${sent[0].IMG_PATH1}`);
    expect([picture.headers.get('content-type'), await picture.text()]).toEqual(['image/jpeg', 'hello']);
  } finally {
    await kill(server).catch(() => undefined);
  }
}, 60_000);

describe('the data folder', () => {
  it('has a file for each company, and saves simultaneous changes in one write', async () => {
    const place = mkdtempSync(join(folder, 'data-'));
    const disk = await Disk.open(place);
    const [one, other] = disk.data.companies;
    expect(readdirSync(join(place, 'companies'))).toHaveLength(disk.data.companies.length);
    one.counters['SNO'] = 7;
    const first = disk.save(one);
    other.counters['SNO'] = 8;
    expect(disk.save(other)).toBe(first);
    await first;
    const again = (await Disk.open(place)).data.companies;
    expect([again[0].counters['SNO'], again[1].counters['SNO']]).toEqual([7, 8]);
  });

  it('saves the changes of a failed write with the next one', async () => {
    const place = mkdtempSync(join(folder, 'data-'));
    const disk = await Disk.open(place);
    const [one, other] = disk.data.companies;
    renameSync(join(place, 'companies'), join(place, 'away'));
    one.counters['SNO'] = 9;
    await expect(disk.save(one)).rejects.toThrow('ENOENT');
    renameSync(join(place, 'away'), join(place, 'companies'));
    await disk.save(other);
    expect((await Disk.open(place)).data.companies[0].counters['SNO']).toBe(9);
  });

  it('imports the single file of an older server, and keeps logins and links on a reset', async () => {
    const place = mkdtempSync(join(folder, 'data-'));
    const { files, ...data } = (await Disk.open(mkdtempSync(join(folder, 'old-')))).data;
    expect(files.get('../server.json')).toBeUndefined();
    data.companies[0].parties = [{ PARTY: 'Only One' }];
    const held = { 'a.png': { type: 'image/png', base64: 'aGVsbG8=' } };
    writeFileSync(join(place, 'server.json'), JSON.stringify({ ...data, files: held }));
    const taken = (await Disk.open(place)).data;
    expect([taken.companies[0].parties, String(taken.files.get('a.png'))]).toEqual([[{ PARTY: 'Only One' }], 'hello']);
    await Disk.reset(place);
    const { secret, companies } = (await Disk.open(place)).data;
    expect([secret, companies[0].connusr]).toEqual([data.secret, data.companies[0].connusr]);
    expect(companies[0].parties.length).toBeGreaterThan(1);
  });
});
