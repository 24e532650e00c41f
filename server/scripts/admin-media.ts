import { foldText, wantedText } from '../../src/platform/rows';
import type { SaveReply, StatusReply, VisitRow } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { listedParties } from '../party-table';
import { isAdmin, refused } from './admin-accounts';
import { seenRows } from './analysis-rows';
import { followUp, listed } from './tasks';

/** The app shows videos in a frame, so only http and https addresses are accepted. */
const isWebAddress = (text: string): boolean => /^https?:\/\/\S+$/i.test(text);

function addVideo(call: Call): SaveReply {
  const [PRODISC, PRODCONS, NAME] = ['descp', 'link', 'type'].map(key => call.text(key).trim());
  if (call.rights['defusr'] !== 'Y') return { status: 'error' };
  if (!PRODISC || !NAME || !isWebAddress(PRODCONS)) return { status: 'error' };
  const written = { NAME, PRODISC, PRODCONS };
  // The form isn't emptied after a save, so users may send the same video again.
  const { videos } = call.company;
  const isThere = videos.some(row => row.NAME === NAME && row.PRODISC === PRODISC && row.PRODCONS === PRODCONS);
  if (!isThere) call.once(videos, 'PRODCONS', () => ({ ...written }), written);
  return { status: 'success' };
}

/** Stores the address of the picture for a product or for a category. */
function recordPicture(call: Call): StatusReply {
  const { text, company } = call;
  if (!isAdmin(call)) return refused('Only administrators can do this.');
  const ofCategory = text('MODE') === 'CTG';
  const items = company.items.filter(({ CODE, CTG }) => (ofCategory ? CTG === text('NAME') : CODE === text('CODE')));
  if (!items.length) return refused(`There is no ${ofCategory ? 'category' : 'product'} ${text('NAME')}.`);
  if (!text('IMG').includes('/imgs/')) return refused('Select Image');
  if (ofCategory) company.categoryPictures[text('NAME')] = text('IMG');
  else for (const item of items) item.NAR = item.IMGPATH = text('IMG');
  return { STATUS: 'success' };
}

interface MarketingMessage {
  msg: string;
  phone: string;
  grpid: string;
  chk: 'PHONE' | 'GROUP';
}

function sendMarketing(call: Call): StatusReply {
  const { msg, phone, grpid, chk } = call.json<MarketingMessage>('data');
  const to = chk === 'GROUP' ? grpid : phone;
  if (!to) return refused('There is nobody to send this to.');
  const document = ['uploadpath', 'uploadpdf', 'filenm'].map(call.text).join('');
  call.send('whatsapp', to, [msg, document].filter(Boolean).join('\n'));
  return { STATUS: 'SUCCESS' };
}

function sendSms(call: Call): StatusReply {
  const messages = call.json<{ phone: string; message: string }[]>('data');
  const all = messages.flatMap(({ phone, message }) =>
    phone
      .split(',')
      .filter(Boolean)
      .map(to => ({ to, message })),
  );
  if (!all.length) return refused('There is nobody to send this to.');
  for (const { to, message } of all) call.send('sms', to, message);
  return { STATUS: 'success', MESSAGE: 'Message sent successfully' };
}

/**
 * Finds parties by name or phone, each with its latest entry. The edition COMPLAINT lists all entries, and also finds
 * complaints by number. Parties without entries come last.
 */
function search(call: Call): VisitRow[] {
  const wanted = wantedText(call.text('searchterm'));
  if (!wanted) return [];
  const holds = (...texts: (string | null | undefined)[]): boolean =>
    texts.some(text => foldText(text).includes(wanted));
  const complaints = call.company.edition === 'COMPLAINT';
  const rows = seenRows(call)
    .filter(({ PARTY, PHONE, COMPLAINT_NO }) => holds(PARTY, PHONE, complaints ? COMPLAINT_NO : ''))
    .sort((a, b) => followUp(b).getTime() - followUp(a).getTime());
  const known = new Set(rows.map(({ PARTY }) => PARTY));
  const first = complaints ? rows : rows.filter((row, i) => rows.findIndex(({ PARTY }) => PARTY === row.PARTY) === i);
  const others = listedParties(call)
    .filter(({ PARTY, PHONE }) => !known.has(PARTY) && holds(PARTY, PHONE))
    .map(({ PARTY, PHONE, STATION, USR }): VisitRow => ({ PARTY, PHONE, STATION, USR }));
  const found = first.map(row => ({ ...listed(call, row), FOLLOWUPACTION: row.FOLLOWACTION }));
  return [...found, ...others].slice(0, 100);
}

/** Scripts for videos, pictures, messages to customers, and the dashboard's search. */
export const mediaScripts: Scripts = {
  'u_search.php': search,
  /** Whether the kind of a party decides if visits there need a follow-up. */
  'subtype_list.php': ({ settings }) => ({ SUBTYPE: settings('SUBTYPE')[0]?.PRODISC ?? '' }),
  'apptypes.php': call => call.settings('APP_TYPE').map(({ NAME }) => ({ APP_TYPE: NAME })),
  'viewvideo.php': ({ company }) => company.videos,
  'addhelpvideo.php': changes(addVideo),
  'saveProduct_test.php': changes(recordPicture),
  'mktWhatsApp_test.php': changes(sendMarketing),
  'complaint_sms.php': changes(sendSms),
};
