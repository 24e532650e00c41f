import { utils, write } from '@e965/xlsx';
import { FastifyInstance, FastifyReply } from 'fastify';
import { randomBytes } from 'node:crypto';
import { getFormatDt, readDate } from '../src/platform/dates';
import { typeOf } from './files';
import { whoCalls } from './login';
import type { Data, Message } from './tables';

/** Adds what the app uses besides scripts: messenger, mail, telephony, picture store and downloads. */
export function addServices(app: FastifyInstance, data: Data): void {
  const send = (channel: Message['channel'], to: string, text: string): void =>
    void data.outbox.unshift({ at: new Date().toISOString(), channel, to, text });

  app.post('/messenger/*', request => {
    const { chat_id, text } = request.query as Record<string, string>;
    send('messenger', chat_id, text);
    return { ok: true };
  });

  app.addContentTypeParser('multipart/form-data', { parseAs: 'buffer' }, (request, body, done) => {
    const headers = { 'content-type': request.headers['content-type'] ?? '' };
    new Response(new Uint8Array(body as Buffer), { headers }).formData().then(form => done(null, form), done);
  });
  app.post('/py/:script', request => {
    const fields = Object.fromEntries((request.body as FormData).entries()) as Record<string, string>;
    const { receiver_email, ...rest } = fields;
    const lines = Object.entries(rest).map(([name, value]) => `${name}: ${value}`);
    send('mail', receiver_email, lines.join('\n'));
    return [{ STATUS: 'success', MESSAGE: 'Mail sent successfully' }];
  });

  // Telephony is another company's service, so the request has the number to call, but no connection string.
  app.post('/telephony/makeCall.php', request => {
    send('call', new URLSearchParams(String(request.body)).get('custNo') ?? '', 'Call');
    return {};
  });

  app.post('/dorvik_cloud_image/upload.php', (request, reply) => {
    const body = String(request.body);
    if (!whoCalls(data, body)) return reply.code(401).send({});
    return { url: keepPicture(data, new URLSearchParams(body).get('image') ?? '') };
  });

  app.get('/files/:name', (request, reply) => sendFile(data, (request.params as { name: string }).name, reply));
  for (const script of ['download.php', 'download1.php'].flatMap(name => [name, `p_dorvik/p_${name}`])) {
    app.get(`/tesmar/api/${script}`, (request, reply) => {
      // Some requests have the folder in front of the file name.
      const file = ((request.query as { file?: string }).file ?? '').replace(/^files\//, '');
      // The random part of the name, which makes the address impossible to guess, is left out of the download's name.
      const name = encodeURIComponent(file.split('-')[0]);
      return sendFile(data, file, reply.header('content-disposition', `attachment; filename="${name}.xlsx"`));
    });
  }
}

/** Sends a stored file. The name comes from the request, so it can be anything. */
export function sendFile(data: Data, name: string, reply: FastifyReply): FastifyReply {
  const held = data.files.get(name);
  if (held) return reply.type(typeOf(name)).send(held);
  return reply.removeHeader('content-disposition').code(404).send({ STATUS: 'error', MESSAGE: 'Not found.' });
}

/**
 * Stores a picture that was sent as a data URL or plain base64. The server chooses its name, and returns the address.
 */
export function keepPicture(data: Data, picture: string): string {
  const [, type = 'image/jpeg', base64 = picture] = /^data:([\w/+.-]+);base64,(.*)$/s.exec(picture) ?? [];
  const name = `${randomBytes(12).toString('hex')}.${/png/.test(type) ? 'png' : 'jpg'}`;
  data.files.put(name, Buffer.from(base64, 'base64'));
  return `/files/${name}`;
}

/**
 * The longest text that a spreadsheet cell can hold. A longer one is cut, or the whole export would fail. If the cut
 * goes through an emoji, the remaining half is removed.
 */
const mostLetters = 32_767;
const fitting = (value: string): string =>
  value.length > mostLetters ? `${value.slice(0, mostLetters - 1).replace(/[\ud800-\udbff]$/, '')}…` : value;

/** Turns texts with dates into dates, since a spreadsheet would sort them alphabetically otherwise. */
function cellOf(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  return getFormatDt(value) === value.toUpperCase() ? readDate(value) : fitting(value);
}

/** Stores rows as a spreadsheet, and returns the file name for the download scripts. */
export function keepSheet(data: Data, title: string, rows: object[]): string {
  const cells = rows.map(row => Object.fromEntries(Object.entries(row).map(([name, value]) => [name, cellOf(value)])));
  const sheet = utils.json_to_sheet(cells, { dateNF: 'dd-mmm-yyyy' });
  sheet['!cols'] = Object.keys(rows[0] ?? {}).map(column => ({ wch: widthOf(column, rows) }));
  const book = utils.book_new(sheet, 'Sheet1');
  const name = `${title}-${randomBytes(12).toString('hex')}.xlsx`;
  data.files.put(name, write(book, { type: 'buffer', bookType: 'xlsx', compression: true }) as Buffer);
  return name;
}

/** The column width for its longest text, up to 60 characters. */
function widthOf(column: string, rows: object[]): number {
  const lengths = rows.map(row => String((row as Record<string, unknown>)[column] ?? '').length);
  return Math.min(60, lengths.reduce((most, length) => Math.max(most, length), column.length) + 2);
}
