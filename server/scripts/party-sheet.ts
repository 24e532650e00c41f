import { readDate } from '../../src/platform/dates';
import type { PartyRow } from '../../src/session/rows';
import { Scripts } from '../call';
import { listedParties } from '../party-table';
import { keepSheet } from '../services';

const columns: [title: string, column: keyof PartyRow][] = [
  ['Party', 'PARTY'],
  ['Code', 'CODE'],
  ['Type', 'PARTYTYPE'],
  ['Address', 'ADD1'],
  ['Station', 'STATION'],
  ['State', 'STATE'],
  ['Pincode', 'PINCODE'],
  ['Contact', 'PERSON'],
  ['Phone', 'PHONE'],
  ['Email', 'EMAIL'],
  ['GSTIN', 'GSTIN'],
  ['Entered by', 'USR'],
  ['Entered on', 'ENTDT'],
];

export const partySheetScripts: Scripts = {
  'party_excel.php': call => {
    const { data, text } = call;
    const [from, to] = [text('fdt'), text('tdt')].map(day => day && readDate(day).getTime());
    const wanted = { STATION: text('station'), STATE: text('state'), USR: text('entusr') };
    const found = listedParties(call).filter(party => {
      const entered = party.ENTDT ? readDate(party.ENTDT).getTime() : 0;
      const inside = (!from || entered >= from) && (!to || entered <= to);
      return inside && Object.entries(wanted).every(([column, value]) => !value || same(party[column as 'USR'], value));
    });
    if (!found.length) return { STATUS: 'error', MESSAGE: 'No party matches.' };
    const rows = found.map(party => Object.fromEntries(columns.map(([title, column]) => [title, party[column]])));
    return { STATUS: 'success', MESSAGE: keepSheet(data, 'Parties', rows) };
  },
};

const same = (held: string | null | undefined, wanted: string): boolean =>
  held?.toLowerCase() === wanted.trim().toLowerCase();
