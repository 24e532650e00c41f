import { asSent } from './links';

const sent = '?id1=COM-R%26D-1&id2=C.ENTRY&id3=ZGVtbw%3D%3D';

it.each([
  ['as it was', sent],
  ['a full stop behind it', `${sent}.`],
  ['a closing quote behind it', `${sent}%E2%80%9D`],
  ['a bracket, and in italics', `${sent}%3E)_`],
  ['encoded twice more', sent.replaceAll('%', '%2525')],
  ['written as in a page’s text', sent.replaceAll('&', '&amp;')],
])('finds the query of a link that came with %s', (_, query) => expect(asSent(query)).toBe(sent));
