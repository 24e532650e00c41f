import { getDtTmNew, getFormatDt } from '../../../src/platform/dates';
import { beeline } from '../../../src/platform/map-distance';
import type { PartyRow, VisitRow } from '../../../src/session/rows';
import type { Company, User } from '../../tables';

const fieldEditions = ['DORVIK', 'MARKETING', 'SUPERVISOR'];
const newPeople = [
  ['IMRAN', 'Sales'],
  ['PRIYA', 'Sales'],
  ['KAVITA', 'Service'],
];
const remarks = ['Cheque collected', 'Wants a quotation for 40 pcs', 'New shelf is up', 'Owner away, call on Friday'];
const actions = ['VISIT AGAIN', 'CALL BACK', 'SEND QUOTATION'];
const payments = ['CASH', 'CHEQUE', 'UPI'];
const clock = (at: number): string => getDtTmNew(at).split(' ')[1];
const placeOf = ({ LATITUDE, LONGITUDE }: PartyRow) => ({ lat: Number(LATITUDE), lng: Number(LONGITUDE) });

/** Only days that are longer ago than this have distances. The others are left for "Compute Distance". */
const measuredBefore = 10;
/** Three months, in days. */
const months = 92;

function addTeam({ users, tenant }: Company): void {
  const [first] = users;
  newPeople.forEach(([USR, designation], i) =>
    users.push({
      ...first,
      USR,
      designation,
      IMGPATH: '',
      EXPTYP: 'W',
      TELE_ID: '',
      login: undefined,
      EMAIL: `${USR.toLowerCase()}@velmora.example`,
      PHONE: `98${tenant}0${2000 + i * 37}`,
    }),
  );
}

/** Gives every field user a round of parties in one city, and working days that begin at the first of them. */
function addRounds(company: Company): void {
  const stations = [...new Set(company.parties.slice(0, 8).map(({ STATION }) => STATION))];
  const known = new Set(company.visits.flatMap(({ USR, DT, INTIME }) => (INTIME ? `${USR}/${DT}` : [])));
  const morning = new Date();
  company.users
    .filter(({ agent_dealer }) => agent_dealer === 'AGENT')
    .forEach((user, person) => {
      const round = company.parties.filter(
        ({ STATION, LATITUDE }) => LATITUDE && STATION === stations[person % stations.length],
      );
      for (let ago = months; ago > 0; ago--) {
        const start = new Date(morning.getFullYear(), morning.getMonth(), morning.getDate() - ago, 9, (ago * 7) % 25);
        if (start.getDay() && !known.has(`${user.USR}/${getFormatDt(start)}`)) {
          addDay(company, user, round, start.getTime(), ago, person);
        }
      }
    });
}

function addDay(company: Company, user: User, round: PartyRow[], start: number, ago: number, person: number): void {
  const calls = 2 + ((person * 3 + ago) % 4);
  let before = round[0];
  for (let call = 0; call <= calls; call++) {
    const party = call ? round[(ago * 5 + call * 7 + person) % round.length] : round[0];
    const at = start + call * 4_500_000 + ((ago * call) % 9) * 60_000;
    const SNO = String((company.counters['SNO'] = (company.counters['SNO'] ?? 0) + 1));
    const until = call ? at + (20 + ((ago + call) % 5) * 7) * 60_000 : start + 32_400_000;
    company.visits.push({ SNO, ...visit(user.USR, party, at, until), ...(call ? seen(ago + call) : startOfDay(ago)) });
    if (call && ago > measuredBefore) {
      company.legs[SNO] = { metres: Math.round(beeline(placeOf(before), placeOf(party)) * 1.3) };
    }
    before = party;
  }
}

const visit = (USR: string, party: PartyRow, at: number, until: number): VisitRow => ({
  USR,
  PARTY: party.PARTY,
  STATION: party.STATION,
  PHONE: party.PHONE,
  DT: getFormatDt(at),
  DTTM: getDtTmNew(at),
  INTIME: clock(at),
  OUTTIME: clock(until),
  CHECKOUTDT: getDtTmNew(until),
  CHECKINLAT: party.LATITUDE,
  CHECKINLONG: party.LONGITUDE,
  CHECKOUTLAT: party.LATITUDE,
  CHECKOUTLONG: party.LONGITUDE,
  DIST_MTR: String((10 + ((at / 60_000) % 40)) | 0),
  FOLLOWDT: getFormatDt(at + 7 * 86_400_000),
});

const startOfDay = (ago: number): VisitRow => ({
  FOLLOWACTION: 'ATTENDANCE',
  REMARKS: 'Started from home',
  CHECKOUTRMK: 'Day closed',
  INITIAL_METER: String(48_000 - ago * 40),
  METER: String(48_035 - ago * 40),
  METER_DIFF: '35',
});

const seen = (turn: number): VisitRow => ({
  FOLLOWACTION: actions[turn % actions.length],
  REMARKS: remarks[turn % remarks.length],
  CHECKOUTRMK: 'Done',
  CURRENTCALL_TYPE: ['Service', 'Complaint', 'R&D'][turn % 3],
  PRODUCT: ['Pump', 'Filter', 'Motor'][turn % 3],
  ...(turn % 3 === 0 && {
    AMT: String(500 + (turn % 17) * 125),
    PAYMENT: payments[Math.floor(turn / 3) % payments.length],
  }),
});

/** Adds the data of analyses, reports and maps to a demo company: three months of work by ten field users. */
export function addAnalysis(company: Company): void {
  Object.assign(company, { legs: {}, dayDistances: {} });
  if (!fieldEditions.includes(company.edition)) return;
  Object.assign(company.login, { distance_yn: 'Y', distance_api: 'Y', comp_travel_rate_km: '4', expense_colyn: 'Y' });
  addTeam(company);
  addRounds(company);
}
