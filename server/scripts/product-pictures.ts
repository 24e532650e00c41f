import { FastifyInstance } from 'fastify';
import { nameColour } from '../../src/platform/name-colour';
import { photoAddress } from '../demo/features/orders';
import { isPhoto } from '../files';
import { whoCalls } from '../login';
import type { Company, Data } from '../tables';

const refuse = (MESSAGE: string) => ({ STATUS: 'error', MESSAGE });

/** The name under which the photo at an address is stored. */
const placeOf = (address: string): string => address.replace('/tesmar/imgs/', '');

/** Draws a photo for demo products that have none. */
function samplePhoto(name: string): string {
  const words = name.split(' ').slice(0, 2).join(' ').replace(/[<&]/g, '');
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 300"><rect width="300" height="300" fill="#eef1f5"/>` +
    `<rect x="75" y="40" width="150" height="220" rx="18" fill="${nameColour(name)}"/>` +
    `<text x="150" y="160" font-family="sans-serif" font-size="20" font-weight="600" fill="#fff" text-anchor="middle">${words}</text></svg>`
  );
}

/** Adds the photos of the product master. The server chooses where a photo is stored, and ignores the posted path. */
export function addProductPictures(
  app: FastifyInstance,
  data: Data,
  save: (company: Company) => Promise<void> | undefined,
): void {
  for (const script of ['upload_image.php', 'p_dorvik/p_upload_image.php']) {
    app.post(`/tesmar/api/${script}`, async request => {
      if (!(request.body instanceof FormData)) return refuse('Choose a picture.');
      const form = request.body;
      const text = (key: string): string => String(form.get(key) ?? '');
      // The form sends these two values URL-encoded, as in the body of other requests.
      const caller = whoCalls(data, `CNSTR=${text('CNSTR')}&USR=${text('USR')}`);
      if (!caller) return refuse('Please log in.');
      if (caller.user.agent_dealer !== 'ADMIN') return refuse('Only administrators define products.');
      const { company } = caller;
      const item = company.items.find(({ CODE }) => CODE === text('code'));
      if (!item?.CODE) return refuse(`There is no item ${text('code')}.`);
      const slot = Number(text('cnt'));
      const slots = Number(company.login['img_cnt']);
      if (!Number.isInteger(slot) || slot < 1 || slot > slots) return refuse('An item has no photo of this number.');
      const file = form.get('file');
      const content = file instanceof File ? Buffer.from(await file.arrayBuffer()) : undefined;
      if (!(file instanceof File) || !content || !isPhoto(file.name, content)) {
        return refuse('Choose a JPG, PNG or WEBP picture.');
      }
      const PATH = photoAddress(company.tenant, item.CODE, slot);
      data.files.put(placeOf(PATH), content);
      item.NAR = photoAddress(company.tenant, item.CODE);
      await save(company);
      return { STATUS: 'success', MESSAGE: '', PATH };
    });
  }

  app.get('/tesmar/imgs/products/:tenant/:name', (request, reply) => {
    const address = request.url.split('?')[0];
    const held = data.files.get(placeOf(address));
    if (held) return reply.type('image/jpeg').send(held);
    const { tenant } = request.params as { tenant: string };
    const item = data.companies.find(company => company.tenant === tenant)?.items.find(({ NAR }) => NAR === address);
    if (item) return reply.type('image/svg+xml').send(samplePhoto(item.NAME ?? ''));
    return reply.code(404).send(refuse('Not found.'));
  });
}
