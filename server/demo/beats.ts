import type { BeatRow, PartyRow } from '../../src/session/rows';

const days = ['MON', 'TUE', 'WED', 'THU', 'FRI', 'SAT'];

const travellers = ['RAVI', 'AMIT', 'JOSEPH'];

/** The weekly beats of the users who travel, with ten parties on each day. */
export const demoBeats = (parties: PartyRow[]): BeatRow[] =>
  Array.from({ length: 60 }, (_, i) => ({
    SNO: String(i + 1),
    BEATNM: `${parties[i % 6].STATION} ${days[i % 6]}`,
    PARTYNM: parties[(i * 5) % parties.length].PARTY,
    ENTDAY: days[i % 6],
    USERNM: travellers[i % 3],
    ORDER_BY: String(Math.floor(i / 6) + 1),
    VISIT_DAY: '7',
    VISIT_CNT: 0,
    PM_CNT: 0,
    LAST_VISIT_DT: '',
    LAST_ORDER_DT: '',
  }));
