import { getFormatDt, onlyTime } from '../../src/platform/dates';
import type { VisitRow } from '../../src/session/rows';
import type { User } from '../tables';

/** Locations that users shared by WhatsApp in the last days. Some don't have a party yet. */
export const demoLocations = (visits: VisitRow[], users: User[]): VisitRow[] =>
  visits.slice(0, 40).map(({ PARTY }, i) => {
    const at = new Date(new Date().setHours(17 - (i % 8), (i * 13) % 60, 0, 0) - Math.floor(i / 8) * 86_400_000);
    const { USR, PHONE } = users[i % 3];
    const located = i % 7 !== 6;
    return {
      SNO: String(i + 1),
      DT: getFormatDt(at),
      ENTDT: getFormatDt(at),
      TIME: onlyTime(at),
      USR,
      PHONE,
      PARTY: i % 3 ? PARTY : 'UNKNOWN',
      CALLTYPE: 'Location',
      REMARKS: '',
      USR_REMARKS: i % 3 ? ['Reached the site', 'Delivery done', 'Waiting at the gate'][i % 3] : '',
      LATITUDE: located ? (28.6139 + i / 500).toFixed(6) : null,
      LONGITUDE: located ? (77.209 - i / 700).toFixed(6) : null,
    };
  });
