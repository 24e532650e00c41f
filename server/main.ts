import compress from '@fastify/compress';
import files from '@fastify/static';
import Fastify from 'fastify';
import { resolve } from 'node:path';
import { Call, Script } from './call';
import { Data, freshData, loadData, resetData, saveData } from './data';
import { demoPassword } from './demo/companies';
import { linkCompany, login, whoCalls } from './login';
import { outboxPage } from './outbox';
import { addPictures } from './pictures';
import { linkScripts, scripts } from './scripts';
import { addReports } from './scripts/reports';
import { addStatusMail } from './scripts/task-reports';
import { version } from './scripts/tasks';
import { addServices } from './services';
import { settings } from './settings';

const args = process.argv.slice(2);
if (args.includes('--reset')) {
  resetData();
  console.log('The demo data is new again.');
  process.exit();
}

/** The journeys work on data of their own that is kept nowhere. */
const kept = !args.includes('--fresh');
const data: Data = kept ? loadData() : freshData();
const port = Number(process.env['PORT'] ?? 8080);
/** Where the app is opened: while someone works on it, another server builds and reloads it. */
const appPort = process.env['APP_PORT'] ?? port;
const app = Fastify({ bodyLimit: 100 * 1024 * 1024, forceCloseConnections: true });

const message = (status: number, MESSAGE: string) => ({ status, answer: { STATUS: 'error', MESSAGE } });

/** What can be asked before a login. */
const openScripts: Record<string, (data: Data, body: string) => unknown> = {
  'lgwebdlr.php': login,
  'get_compinfo.php': linkCompany,
  'appver.php': version,
  'appverapk.php': version,
};

/** Runs a script for whoever the request's connection string stands for. */
function answerScript(name: string, body: string): { status: number; answer: unknown } {
  if (Object.hasOwn(openScripts, name)) return { status: 200, answer: openScripts[name](data, body) };
  const own = [scripts, linkScripts].find(table => Object.hasOwn(table, name));
  const script: Script | undefined = own?.[name];
  if (!script) return message(404, `The service has no script ${name}.`);
  const caller = whoCalls(data, body, Object.hasOwn(linkScripts, name));
  if (!caller) return message(401, 'Please log in.');
  return { status: 200, answer: script(new Call(data, caller.company, caller.user, body, caller.link)) ?? null };
}

app.addContentTypeParser('application/x-www-form-urlencoded', { parseAs: 'string' }, (_, body, done) =>
  done(null, body),
);

app.post('/tesmar/api/*', (request, reply) => {
  const name = (request.params as { '*': string })['*'].replace(/^p_dorvik\/p_/, '');
  try {
    const { status, answer } = answerScript(name, String(request.body ?? ''));
    void reply.code(status).type('application/json').send(JSON.stringify(answer));
  } catch (failure) {
    console.error(`${name}:`, failure);
    void reply.code(400).send({ STATUS: 'error', MESSAGE: `${name} could not read the request.` });
  }
});

addServices(app, data);
addReports(app);
addStatusMail(app, data);
addPictures(app, data);
app.get('/outbox', (_, reply) => reply.type('text/html').send(outboxPage(data.outbox)));
app.get('/outbox.json', () => data.outbox);

/** A file with a hash in its name never changes; any other is asked for again at each visit. */
const hashed = /-[\w-]{8}\.(js|css)$/;

await app.register(compress, { encodings: ['br', 'gzip'] });
for (const prefix of ['/', '/tesmar/']) {
  app.get(`${prefix}settings.json`, settings);
  await app.register(files, {
    root: resolve('dist'),
    prefix,
    decorateReply: prefix === '/',
    cacheControl: false,
    setHeaders: (reply, path) =>
      reply.header('cache-control', hashed.test(path) ? 'max-age=31536000, immutable' : 'no-cache'),
  });
}
app.setNotFoundHandler((request, reply) => {
  const page = request.method === 'GET' && !request.url.split('?')[0].includes('.');
  return page ? reply.sendFile('index.html') : reply.code(404).send({ STATUS: 'error', MESSAGE: 'Not found.' });
});

if (kept) {
  let changed = false;
  app.addHook('onResponse', (request, _, done) => {
    changed ||= request.method === 'POST';
    done();
  });
  const save = (): void => {
    if (changed) saveData(data);
    changed = false;
  };
  setInterval(save, 2000);
  for (const signal of ['SIGINT', 'SIGTERM']) {
    process.on(signal, () => {
      save();
      process.exit();
    });
  }
}

await app.listen({ port, host: '0.0.0.0' }).catch((failure: NodeJS.ErrnoException) => {
  if (failure.code !== 'EADDRINUSE') throw failure;
  console.error(`Port ${port} is taken. Set another one in PORT.`);
  process.exit(1);
});

console.log(`\nVelmora is ready. Every demo login has the password ${demoPassword}.\n`);
for (const { tenant, edition, users } of data.companies) {
  const logins = users.slice(0, 4).map(({ USR }) => USR);
  console.log(`  ${edition.padEnd(11)} http://localhost:${appPort}/login?id=${tenant}   ${logins.join(', ')}`);
}
console.log(`\n  What the app sent by messenger, mail or printer: http://localhost:${port}/outbox\n`);
