import { FastifyInstance } from 'fastify';
import { isPhoto } from './files';
import { whoCalls } from './login';
import { sendFile } from './services';
import type { Company, Data } from './tables';

const refuse = (MESSAGE: string) => ({ STATUS: 'error', MESSAGE });

/** Whether a product or a category uses the picture at this address. */
const isShown = ({ items, categoryPictures }: Company, address: string): boolean =>
  [...items.flatMap(({ NAR, IMGPATH }) => [NAR, IMGPATH]), ...Object.values(categoryPictures)].includes(address);

/** Adds the store of item pictures. Uploads go into the folder that the settings of the user's company name. */
export function addPictures(app: FastifyInstance, data: Data): void {
  app.post('/tesmar/api/dorvik_upload_image.php', async request => {
    const form = request.body as FormData;
    const text = (key: string): string => String(form.get(key) ?? '');
    const caller = whoCalls(data, new URLSearchParams({ CNSTR: text('cnstr'), USR: text('cnusr') }).toString());
    if (!caller) return refuse('Please log in.');
    const folder = caller.company.settings.find(({ TYPE }) => TYPE === 'PRODUCT IMAGE PATH')?.PRODCONS;
    if (!folder) return refuse('Your company has no folder for pictures.');
    const file = form.get('file');
    const content = file instanceof File ? Buffer.from(await file.arrayBuffer()) : undefined;
    if (!(file instanceof File) || !content || !isPhoto(file.name, content)) {
      return refuse('Choose a JPG, PNG or WEBP picture.');
    }
    const extension = file.name.slice(file.name.lastIndexOf('.') + 1);
    const name = text('altcode');
    if (!name || /[\\/\0]/.test(name)) return refuse('The picture needs a plain name.');
    const place = `${folder}/${name}.${extension}`;
    // Every user may upload pictures for messages, but only administrators may replace one that a product uses.
    if (caller.user.agent_dealer !== 'ADMIN' && isShown(caller.company, `/tesmar/imgs/${place}`)) {
      return refuse('Only administrators change the picture of a product.');
    }
    // An upload is sent again if its response got lost, so the same picture is accepted again.
    const held = data.files.get(place);
    if (caller.user.agent_dealer !== 'ADMIN' && held && !held.equals(content)) {
      return refuse('There is another picture of this name. Please choose another name.');
    }
    data.files.put(place, content);
    return { STATUS: 'success' };
  });

  app.get('/tesmar/imgs/*', (request, reply) => sendFile(data, (request.params as { '*': string })['*'], reply));
}
