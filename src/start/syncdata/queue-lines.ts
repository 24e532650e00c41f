import { isDate } from '../../platform/dates';
import { QueueEntry, SavedPartyRow, StoredLists } from '../../session/offline/entries';
import { tidyName } from '../../session/party-row';
import { QueueKey } from '../../session/storage';
import { Mark } from './mark.component';

/** A queue entry as one line of a table. */
interface QueueLine {
  /** The party's name as the user recorded it, if the server has changed it. */
  old?: string;
  name?: string;
  detail?: string | number;
}

interface QueueTable {
  key: QueueKey;
  heading: string;
  title: string;
  /** The heading of the column between the party and the mark. */
  detail?: string;
  line(row: QueueEntry): QueueLine;
}

/** The name that the user recorded, unless the server has only removed blanks from it. */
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
