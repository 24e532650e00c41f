import { FastifyInstance } from 'fastify';
import { Data } from './data';
import { whoCalls } from './login';

const types: Record<string, string> = { png: 'image/png', jpg: 'image/jpeg', jpeg: 'image/jpeg', webp: 'image/webp' };

/** The store of item pictures: they lie under names that the app chooses, so only plain picture files go in. */
export function addPictures(app: FastifyInstance, data: Data): void {
  app.post('/tesmar/api/dorvik_upload_image.php', async request => {
    const form = request.body as FormData;
    const text = (key: string): string => String(form.get(key) ?? '');
    const caller = whoCalls(data, new URLSearchParams({ CNSTR: text('cnstr'), USR: text('cnusr') }).toString());
    if (!caller || caller.link) return { STATUS: 'error', MESSAGE: 'Please log in.' };
    const file = form.get('file');
    const extension = file instanceof File ? file.name.slice(file.name.lastIndexOf('.') + 1) : '';
    const type = types[extension.toLowerCase()];
    if (!(file instanceof File) || !type) return { STATUS: 'error', MESSAGE: 'Choose a JPG, PNG or WEBP picture.' };
    const base64 = Buffer.from(await file.arrayBuffer()).toString('base64');
    data.files[`${text('path')}/${text('altcode')}.${extension}`] = { type, base64 };
    return { STATUS: 'success' };
  });

  app.get('/tesmar/imgs/*', (request, reply) => {
    const held = data.files[(request.params as { '*': string })['*']];
    return held ? reply.type(held.type).send(Buffer.from(held.base64, 'base64')) : reply.code(404).send();
  });
}
