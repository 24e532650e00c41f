import { randomBytes } from 'node:crypto';
import { nameColour } from '../../src/platform/name-colour';
import type { GentblRow, LoginRow } from '../../src/session/rows';
import { hashPassword } from '../password';
import { demoBeats } from './beats';
import { demoChats, demoReminders } from './chats';
import { features } from './features';
import { demoItems } from './items';
import { demoLocations } from './locations';
import { demoParties, demoStations } from './parties';
import { demoSettings } from './settings';
import { demoVisits } from './visits';
import type { Company, User } from '../tables';

export const demoPassword = 'demo123';

/** One company for each edition. The users of the last one may switch to all others. */
const editions: [tenant: string, edition: string, name: string, login: LoginRow][] = [
  ['161', 'TASK', 'Northwind Facilities', {}],
  ['162', 'COMPLAINT', 'Brightline Appliances', { complaint_allowed: 'N', comdetail_allowed: 'Y' }],
  ['163', 'PROJECT', 'Kestrel Projects', { securelogin: 'Y' }],
  ['164', 'MARKETING', 'Sunfield Foods', { sale_order: 'Y', compliance_yn: 'Y' }],
  ['165', 'DORVIK', 'Harbour Trading', { sale_order: 'Y', db_typ: 'P', connpwd: 'demo', dbnm: 'harbour' }],
  ['166', 'SUPERVISOR', 'Sentinel Patrol', { live_offline: 'OFFLINE' }],
  ['167', 'OPTION', 'Velmora Group', {}],
];

const people: [USR: string, designation: string, agent_dealer?: User['agent_dealer']][] = [
  ['RAVI', 'Supervisor'],
  ['AMIT', 'Technician'],
  ['MEENA', 'Coordinator'],
  ['ADMIN', 'Manager', 'ADMIN'],
  ['SUNIL', 'Technician'],
  ['FARAH', 'Accounts'],
  ['JOSEPH', 'Sales'],
  ['LEELA', 'Quality'],
  ['DEALER1', 'Dealer', 'DEALER'],
];

const zone = Intl.DateTimeFormat().resolvedOptions().timeZone;
/** What browsers call this time zone: Node reports a former name, and none if the variable TZ is empty. */
const browserNames: Record<string, string> = { 'Asia/Calcutta': 'Asia/Kolkata', 'Etc/Unknown': 'UTC' };
/** The time zone to which devices must be set: that of this machine. */
export const timezone = browserNames[zone] ?? zone;

const portrait = (name: string): string =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 76 76"><rect width="76" height="76" fill="${nameColour(name)}"/>` +
      `<text x="38" y="50" font-family="sans-serif" font-size="34" font-weight="600" fill="#fff" text-anchor="middle">${name[0]}</text></svg>`,
  )}`;

function demoUsers(password: string, tenant: string): User[] {
  return people.map(([USR, designation, agent_dealer = 'AGENT'], i) => ({
    USR,
    password,
    agent_dealer,
    designation,
    EMAIL: `${USR.toLowerCase()}@velmora.example`,
    PHONE: `98${tenant}0${String(1000 + i * 37)}`,
    ACTIVEYN: 'Y',
    IMGPATH: portrait(USR),
    EXPTYP: i % 3 === 2 ? 'W' : 'T',
    TELE_ID: i % 3 === 2 ? '' : String(700100 + i),
    // The users of the group may switch to all its companies.
    ...(tenant === '167' && { companies: editions.map(([other]) => other).filter(other => other !== tenant) }),
  }));
}

const commonLogin: LoginRow = {
  timezone,
  securelogin: 'N',
  pkgtype: 'REGULAR',
  pkgmode: 'REGULAR',
  live_offline: 'LIVE',
  db_typ: 'M',
  connpwd: '',
  dbnm: '',
  product: 'Y',
  followdt: 'Y',
  action: 'Y',
  calltypeyn: 'Y',
  allow_transport: 'N',
  allow_meter: 'N',
  fix_party: 'N',
  payment: 'N',
  amt: 'N',
  checkinout: 'Y',
  phoneyn: 'Y',
  allowed_withoutgps: 'N',
  allowed_gpssave: 'N',
  camera_allowed: 'Y',
  viewallparty: 'Y',
  complaint_allowed: 'Y',
  close_rights: 'Y',
  chatyn: 'Y',
  closeverify: 'N',
  sale_order: 'N',
  compliance_yn: 'N',
  tele_compname: 'Velmora',
  shortcompnm: 'VEL',
  cur_symbol: '₹',
  img_cnt: 0,
};

export function demoCompanies(): Company[] {
  const password = hashPassword(demoPassword);
  return editions.map(([tenant, edition, name, login]) => {
    const users = demoUsers(password, tenant);
    const parties = demoParties(tenant, users);
    const visits = demoVisits(edition, users, parties);
    const chats = demoChats(visits);
    const reminders = demoReminders(visits);
    // The features add their own tables below.
    const common: Partial<Company> = {
      tenant,
      edition,
      // Share links contain the part before the at sign, so it mustn't be possible to guess it.
      connusr: Buffer.from(`${randomBytes(12).toString('hex')}@velmora`).toString('base64'),
      login: { ...commonLogin, company: name, ...login },
      info: {
        NAME: name,
        SDATE: '01-APR-2021',
        EDATE: '31-MAR-2035',
        HOMESTATE: 'Delhi',
        EMAIL: 'office@velmora.example',
        GSTIN: `07AAAC${tenant}1Z5`,
        ADD1: '14 Ring Road, ',
        ADD2: 'Lajpat Nagar, ',
        ADD3: 'New Delhi',
        GOODSNM: 'velmora.example',
        SPRINTER: '',
        MOBNO: '9811000000',
        RANGE: '01140000000',
        YR: '2026',
      },
      users,
      parties,
      settings: demoSettings(edition, tenant) satisfies GentblRow[],
      stations: demoStations(),
      items: demoItems(),
      visits,
      chats,
      reminders,
      beats: demoBeats(parties),
      bills: [],
      locations: demoLocations(visits, users),
      counters: {
        SNO: visits.length,
        COMPLAINT: visits.length,
        PARTY: parties.length,
        BEAT: 60,
        CHAT: chats.length,
        REMINDER: reminders.length,
      },
      saves: {},
    };
    const company = common as Company;
    for (const add of features) add(company);
    return company;
  });
}
