import { isDate } from '../../platform/dates';
import { QueueEntry, SavedPartyRow, StoredLists } from '../../session/offline/entries';
import { tidyName } from '../../session/party-row';
import { QueueKey } from '../../session/storage';
import { Mark } from './mark.component';

/** An entry of a queue as the tables of one line an entry show it. */
interface QueueLine {
  /** The name as recorded, when the service gave the party another one. */
  old?: string;
  name?: string;
  detail?: string | number;
}

interface QueueTable {
  key: QueueKey;
  heading: string;
  title: string;
  /** The head of the column between the party and the mark. */
  detail?: string;
  line(row: QueueEntry): QueueLine;
}

/** Blanks that the service left out make no other name. */
const renamed = ({ PARTY, OLD_PARTY }: SavedPartyRow): string | undefined =>
  OLD_PARTY && tidyName(OLD_PARTY) === PARTY ? undefined : OLD_PARTY;

const visitLine =
  (detail: 'FOLLOWDT' | 'COUTDEVDT') =>
  (visit: StoredLists['formData']): QueueLine => ({
    old: renamed(visit),
    name: visit.PARTY,
    detail: isDate(visit[detail]) ? visit[detail] : '',
  });

export const queueTables: QueueTable[] = [
  {
    key: 'partyFormData',
    heading: 'Parties',
    title: 'Offline Parties',
    detail: 'Phone No',
    line: (row: StoredLists['partyFormData'] & SavedPartyRow) => ({
      old: renamed(row),
      name: row.PARTY ?? row.party,
      detail: row.PHONE ?? row.phone,
    }),
  },
  {
    key: 'partyMODData',
    heading: 'Modify Parties Location',
    title: 'Modify Parties',
    line: ({ party, latitude, longitude, STATUS }: StoredLists['partyMODData']) => ({
      name: `${party}${latitude ? `(${latitude},${longitude})` : ''} ${STATUS ?? ''}`,
    }),
  },
  {
    key: 'formData',
    heading: 'Check-Ins',
    title: 'Offline Check-Ins',
    detail: 'Follow Dt',
    line: visitLine('FOLLOWDT'),
  },
  {
    key: 'CheckOutData',
    heading: 'Check-Out',
    title: 'Offline Check-Out',
    detail: 'Checkout Dt',
    line: visitLine('COUTDEVDT'),
  },
];

export function entryMark({ STATUS, PARTYEXISTS }: SavedPartyRow, sending: boolean): Mark {
  if (sending) return 'loading';
  if (STATUS === 'ERROR') return 'warning';
  if (STATUS !== 'SUCCESS') return '';
  return PARTYEXISTS === 'YES' ? 'Exists' : 'done';
}
