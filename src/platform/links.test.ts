import { asSent } from './links';

const sent = '?id1=COM-R%26D-1&id2=C.ENTRY&id3=ZGVtbw%3D%3D';

it.each([
  ['that arrived unchanged', sent],
  ['before a full stop', `${sent}.`],
  ['before a closing quote', `${sent}%E2%80%9D`],
  ['in brackets and italics', `${sent}%3E)_`],
  ['encoded twice more', sent.replaceAll('%', '%2525')],
  ['with HTML entities', sent.replaceAll('&', '&amp;')],
])('restores the query of a link %s', (_, query) => expect(asSent(query)).toBe(sent));
