import compress from '@fastify/compress';
import files from '@fastify/static';
import Fastify, { FastifyReply, FastifyRequest } from 'fastify';
import { resolve } from 'node:path';
import { addAdministrationFiles } from './admin-files';
import { putChecklistPhotos } from './demo/features/complaint-checklists';
import { Call, isChanging, Script } from './call';
import { freshData } from './data';
import { Disk } from './disk';
import { takeFolder } from './lock';
import { linkCompany, login, whoCalls } from './login';
import { outboxPage } from './outbox';
import { addPictures } from './pictures';
import { addExpensePdf } from './scripts/expense-report';
import { linkScripts, scripts } from './scripts';
import { forgotten, isForgotten } from './scripts/admin-accounts';
import { feedbackScripts } from './scripts/complaint-sms';
import { addProductPictures } from './scripts/product-pictures';
import { addReports } from './scripts/reports';
import { addStatusMail } from './scripts/task-reports';
import { version } from './scripts/tasks';
import { addServices } from './services';
import { settings } from './settings';
import type { Company, Data } from './tables';
import { welcome } from './welcome';

const args = process.argv.slice(2);
/** The browser tests start the server this way: it then has new demo data, and stores nothing. */
const isFresh = args.includes('--fresh');
if (!isFresh && !(await takeFolder('data'))) {
  console.error('A server is running on this demo data. Stop it first.');
  process.exit(1);
}
if (args.includes('--reset')) {
  await Disk.reset('data');
  console.log('The demo data is new again.');
  process.exit();
}

const disk = isFresh ? undefined : await Disk.open('data');
const data: Data = disk?.data ?? freshData();
const port = Number(process.env['PORT'] ?? 8080);
/** The port where users open the app. Under `npm run dev`, a second server rebuilds the app and has its own port. */
const appPort = process.env['APP_PORT'] ?? port;
const app = Fastify({ bodyLimit: 100 * 1024 * 1024, forceCloseConnections: true });

const message = (status: number, MESSAGE: string) => ({ status, answer: { STATUS: 'error', MESSAGE } });

/** Scripts that need no login. The first two issue a connection string, which must be saved. */
const openScripts: Record<string, (data: Data, body: string) => unknown> = {
  'lgwebdlr.php': login,
  'get_compinfo.php': linkCompany,
  'appver.php': version,
  'appverapk.php': version,
};

/** The scripts that the login of a dealer calls. Dealers may call no others, since the app has no pages for them. */
const dealerScripts = ['compinfo.php', 'users_image.php', 'lgusrdet.php', 'order_mindt.php'];

interface Answer {
  status: number;
  answer: unknown;
  /** The companies to save, together with the data that all companies share. Undefined if nothing changed. */
  changed?: Company[];
}

/** Runs a script for the user to whom the request's connection string belongs. */
function answerScript(name: string, body: string): Answer {
  if (Object.hasOwn(openScripts, name)) {
    const answer = openScripts[name](data, body);
    return { status: 200, answer, changed: openScripts[name] === version ? undefined : [] };
  }
  if (Object.hasOwn(feedbackScripts, name)) {
    const { answer, changed } = feedbackScripts[name](data, body);
    return { status: 200, answer, changed: changed && [changed] };
  }
  const own = [scripts, linkScripts].find(table => Object.hasOwn(table, name));
  const script: Script | undefined = own?.[name];
  if (!script) return message(404, `The service has no script ${name}.`);
  const may = { links: Object.hasOwn(linkScripts, name), dealers: dealerScripts.includes(name), script: name };
  const caller = whoCalls(data, body, may);
  if (!caller) {
    return isForgotten(name, body) ? { status: 200, answer: forgotten } : message(401, 'Please log in.');
  }
  const { company, user, link, home } = caller;
  const call = new Call(data, company, user, body, link, home);
  return { status: 200, answer: script(call) ?? null, changed: isChanging(script, call) ? [company, home] : undefined };
}

app.addContentTypeParser('application/x-www-form-urlencoded', { parseAs: 'string' }, (_, body, done) =>
  done(null, body),
);

const api = async (request: FastifyRequest, reply: FastifyReply): Promise<FastifyReply> => {
  const name = (request.params as { '*': string })['*'].replace(/^p_dorvik\/p_/, '');
  const { status, answer, changed } = answerScript(name, String(request.body ?? ''));
  // Serialised before the save, since other requests may change the data while the disk is written.
  const text = JSON.stringify(answer);
  if (changed) await Promise.all([undefined, ...changed].map(company => disk?.save(company)));
  return reply.code(status).type('application/json').send(text);
};
// The app uploads users' pictures to a separate image server. Here it is the same server, below /image.
for (const server of ['', '/image']) app.post(`${server}/tesmar/api/*`, api);

// Clients get only a general message; the details go to the log.
app.setErrorHandler((failure: Error & { code?: string; statusCode?: number }, request, reply) => {
  console.error(`${request.url}:`, failure);
  // File system errors are recognised by the name of the system call that they carry.
  if ('syscall' in failure) return reply.code(503).send({ STATUS: 'error', MESSAGE: 'The service could not save.' });
  return reply.code(failure.statusCode ?? 400).send({ STATUS: 'error', MESSAGE: 'The request could not be read.' });
});

addServices(app, data);
addReports(app, data);
addStatusMail(app, data);
addPictures(app, data);
addExpensePdf(app);
putChecklistPhotos(data.files);
addProductPictures(app, data, company => disk?.save(company));
addAdministrationFiles(app, data);
app.get('/outbox', (_, reply) => reply.type('text/html').send(outboxPage(data.outbox)));
app.get('/outbox.json', () => data.outbox);

/** Files with a hash in their name never change, so browsers may keep them. All others are checked at each visit. */
const hashed = /-[\w-]{8}\.(js|css)(\.br)?$/;

await app.register(compress, { encodings: ['br', 'gzip'] });
for (const prefix of ['/', '/tesmar/']) {
  app.get(`${prefix}settings.json`, settings);
  await app.register(files, {
    root: resolve('dist'),
    prefix,
    decorateReply: prefix === '/',
    cacheControl: false,
    preCompressed: true,
    setHeaders: (reply, path) =>
      reply.header('cache-control', hashed.test(path) ? 'max-age=31536000, immutable' : 'no-cache'),
  });
}
app.setNotFoundHandler((request, reply) => {
  const page = request.method === 'GET' && !request.url.split('?')[0].includes('.');
  return page ? reply.sendFile('index.html') : reply.code(404).send({ STATUS: 'error', MESSAGE: 'Not found.' });
});

// Saves the outbox before the response goes out, so that no message is lost that was reported as sent.
app.addHook('onSend', async request => {
  if (request.method === 'POST' && /^\/(messenger|py|telephony|mail)\//.test(request.url)) await disk?.save();
});

// An empty host listens on both IPv4 and IPv6. Browsers try both, and another program may have the port on one of them.
await app.listen({ port, host: '' }).catch((failure: NodeJS.ErrnoException) => {
  if (failure.code !== 'EADDRINUSE') throw failure;
  console.error(`Port ${port} is taken. Set another one in PORT.`);
  process.exit(1);
});

console.log(welcome(data.companies, appPort, port));
