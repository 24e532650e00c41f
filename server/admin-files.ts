import { FastifyInstance } from 'fastify';
import { readFileSync } from 'node:fs';
import { nameColour } from '../src/platform/name-colour';
import { whoCalls } from './login';
import { keepSheet } from './services';
import type { Data } from './tables';

/** Adds the files for the administration pages: the spreadsheet of users, and the demo's video and pictures. */
export function addAdministrationFiles(app: FastifyInstance, data: Data): void {
  app.post('/tesmar/api/gen_excel/user_detail.php', (request, reply) => {
    const caller = whoCalls(data, String(request.body));
    if (caller?.user.agent_dealer !== 'ADMIN') return reply.code(401).send('Only administrators can do this.');
    const rows = caller.company.users.map(user => ({
      User: user.USR,
      Role: user.agent_dealer,
      Designation: user.designation,
      Phone: user.PHONE,
      Mail: user.EMAIL,
      Telegram: user.TELE_ID,
      Active: user.ACTIVEYN,
    }));
    const file = encodeURIComponent(keepSheet(data, 'Users', rows));
    return reply.redirect(`/tesmar/api/download.php?file=${file}`, 303);
  });

  app.get('/help/first-day.webm', (_, reply) =>
    reply.type('video/webm').send(readFileSync(new URL('./demo/help/first-day.webm', import.meta.url))),
  );
  app.get('/help/imgs/items/:name', (request, reply) => {
    const { name } = request.params as { name: string };
    const code = name.replace(/\D/g, '');
    return reply
      .type('image/svg+xml')
      .send(
        `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 400"><rect width="400" height="400" fill="${nameColour(code)}"/>` +
          `<text x="200" y="235" font-family="sans-serif" font-size="96" font-weight="600" fill="#fff" text-anchor="middle">${code}</text></svg>`,
      );
  });
}
