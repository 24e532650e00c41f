import { getDtTmNew, getFormatDt } from '../../../src/platform/dates';
import type { LoginRow } from '../../../src/session/rows/login';
import type { GentblRow } from '../../../src/session/rows/common';
import type { PartyRow } from '../../../src/session/rows/parties';
import type { VisitRow } from '../../../src/session/rows/visits';
import type { Company } from '../../tables';

const day = 86_400_000;

/** The position of the demo's office. The shops of its field day are a few steps apart. */
const office = { latitude: 28.6139, longitude: 77.209 };
const shops = `Head Office,Connaught Stationers,Janpath Sweets,Regal Opticals,Barakhamba Printers,Tolstoy Books,
Kasturba Tailors,Windsor Florists`.split(/,\s*/);

const nearParties = (tenant: string): PartyRow[] =>
  shops.map((PARTY, i) => ({
    PARTY,
    CODEC: String(1900 + i),
    CODE: `${tenant}9${i}`,
    PARTYTYPE: 'CUSTOMER',
    TERRITORY: 'CUSTOMER',
    AGENT: 'RAVI',
    USR: 'RAVI',
    ENTDT: getFormatDt(Date.now()),
    BGRP: 'GENERAL',
    ADD1: `${12 + i}, Janpath`,
    ADD2: 'Connaught Place',
    ADD3: '',
    ADD4: '',
    STATION: 'New Delhi',
    STATE: 'Delhi',
    PINCODE: '110001',
    EMAIL: '',
    PHONE: `98110055${10 + i}`,
    MOBILE: '',
    PERSON: 'Anil',
    GSTIN: '',
    // About 50 metres from one party to the next
    LATITUDE: (office.latitude + i * 0.00045).toFixed(6),
    LONGITUDE: office.longitude.toFixed(6),
    ALLOWED_MTR: '500',
    TERMS: '30',
    REMARK: '',
    REMARKS: '',
  }));

const row = (TYPE: string, NAME: string, rest: GentblRow = {}): GentblRow => ({ TYPE, NAME, ...rest });

/** The settings of each edition for field users. Together they show every part of the forms. */
const companies: Record<string, { login: LoginRow; settings: GentblRow[] }> = {
  /** Working days with transport, meter and pictures. Users can record visits only at the party's place. */
  DORVIK: {
    login: { phoneyn: 'N', allow_transport: 'Y', allow_meter: 'Y', payment: 'Y' },
    settings: [
      row('ALLOWED METER CHECK', '', { PRODISC: 'Y', PRODCONS: 'N' }),
      row('VISIT IMAGE MANDATORY', 'Y'),
      row('ATTENDANCE CHECKIN FORM', 'Y'),
      row('END DAY ORDER FIELDS', 'Y'),
      row('TRANSPORT ATTENDANCE CHECKIN', 'Y', { PRODISC: 'Y', PRODCONS: 'Y' }),
    ],
  },
  /** Sales rounds: beats, calls, and the buttons of the open visit. */
  MARKETING: {
    login: { phoneyn: 'N', lead_bell: 'Y' },
    settings: [
      row('CURRENT PARTY', 'Y'),
      row('CHECKIN BUTTONS', 'Collection', { PRODISC: 'Y', PRODCONS: 'collection' }),
      row('CHECKIN BUTTONS', 'Sale Order', { PRODISC: 'Y', PRODCONS: 'saleorder' }),
    ],
  },
  /** Offline patrols. Each visit is checked out before the next one, and the check-out asks for the follow-up. */
  SUPERVISOR: { login: { phoneyn: 'N', product: 'N' }, settings: [row('CHECKOUT MANADATORY', 'Y')] },
};

/** A user's visit at a given time. With `minutes`, it was checked out after that long. */
function visited(USR: string, party: PartyRow, at: number, FOLLOWACTION: string, minutes?: number): VisitRow {
  const { PARTY, LATITUDE, LONGITUDE, STATION, PHONE } = party;
  const place = { CHECKINLAT: LATITUDE, CHECKINLONG: LONGITUDE, DIST_MTR: '10' };
  const out = at + (minutes ?? 0) * 60_000;
  const clock = (moment: number): string => getDtTmNew(moment).split(' ')[1];
  const isDay = FOLLOWACTION === 'ATTENDANCE';
  const visit: VisitRow = {
    USR,
    PARTY,
    STATION,
    PHONE,
    FOLLOWACTION,
    ...place,
    DT: getFormatDt(at),
    DTTM: getDtTmNew(at),
    INTIME: clock(at),
    FOLLOWDT: getFormatDt(isDay ? at : at + 7 * day),
    REMARKS: isDay ? `Attendance marked by ${USR} at ${getDtTmNew(at)}` : 'Showed the new range',
    CURRENTCALL_TYPE: isDay ? '' : 'Service',
    PRODUCT: isDay ? '' : 'Pump',
  };
  if (minutes === undefined) return visit;
  const left = { CHECKOUTLAT: LATITUDE, CHECKOUTLONG: LONGITUDE, CHECKOUTDT: getDtTmNew(out), OUTTIME: clock(out) };
  return { ...visit, ...left, CHECKOUTRMK: `${USR} has marked Check-Out From ${PARTY} at ${clock(out)}` };
}

/** The last month of MEENA, with all days ended, and the running day of LEELA, who is at her first party. */
function fieldDays(parties: PartyRow[]): VisitRow[] {
  const [base, ...rest] = parties;
  const morning = new Date().setHours(9, 0, 0, 0);
  const workdays = Array.from({ length: 30 }, (_, i) => morning - (30 - i) * day).filter(at => new Date(at).getDay());
  const month = workdays.flatMap((at, i) => [
    visited('MEENA', base, at + (i % 4) * 240_000, 'ATTENDANCE', 540),
    ...Array.from({ length: 3 + (i % 3) }, (_, call) =>
      visited('MEENA', rest[(i + call) % rest.length], at + (call + 1) * 5_400_000, 'VISIT AGAIN', 35),
    ),
  ]);
  const now = Date.now();
  return [
    ...month,
    visited('LEELA', base, now - 300_000, 'ATTENDANCE'),
    visited('LEELA', rest[0], now - 120_000, 'VISIT AGAIN'),
  ];
}

const leave = row('FOLLOWUP ACTION', 'ON LEAVE', { PRODISC: shops[0] });

/** Adds the data of visits, working days and beats to a demo company. */
export function addVisits(company: Company): void {
  const own = companies[company.edition];
  if (['COMPLAINT', 'PROJECT', 'OPTION'].includes(company.edition)) {
    company.parties.push(nearParties(company.tenant)[0]);
    company.settings.push(leave);
  }
  if (!own) return;
  Object.assign(company.login, own.login);
  // One user also collects money at visits.
  const collector = company.users.find(({ USR }) => company.edition === 'DORVIK' && USR === 'AMIT');
  if (collector) collector.login = { ...collector.login, amt: 'Y' };
  const parties = nearParties(company.tenant);
  company.parties.push(...parties);
  for (const visit of fieldDays(parties)) {
    const SNO = String((company.counters['SNO'] = (company.counters['SNO'] ?? 0) + 1));
    company.visits.push({ SNO, ...visit });
  }
  // The check-out asks for the follow-up if the check-in doesn't.
  const PRODISC = company.edition === 'SUPERVISOR' ? 'N' : 'Y';
  const isVisibility = ({ TYPE }: GentblRow): boolean => TYPE === 'CHECKIN VISIBLE ONOFF';
  company.settings = [
    ...company.settings.filter(setting => !isVisibility(setting)),
    row('CHECKIN VISIBLE ONOFF', 'FOLLOW DT', { PRODISC }),
    row('CHECKIN VISIBLE ONOFF', 'FOLLOW ACTION', { PRODISC }),
    row('CHECKIN VISIBLE ONOFF', 'CALL TYPE', { PRODISC: 'Y' }),
    row('CHECKIN VISIBLE ONOFF', 'REMARKS', { PRODISC: 'Y' }),
    leave,
    row('TELEGRAM CHATID', 'Office', { PRODISC: '700900', YREGISTER: 'Y' }),
    row('CHECKIN TELEGRAM', 'Office', { PRODISC: '700900' }),
    ...own.settings,
  ];
  // RAVI has a beat with the parties near the office on every day of the week.
  const beats = parties.slice(1).flatMap((party, place) =>
    ['MON', 'TUE', 'WED', 'THU', 'FRI', 'SAT', 'SUN'].map(ENTDAY => ({
      SNO: String((company.counters['BEAT'] = (company.counters['BEAT'] ?? 0) + 1)),
      BEATNM: `Janpath ${ENTDAY}`,
      PARTYNM: party.PARTY,
      ENTDAY,
      USERNM: 'RAVI',
      ORDER_BY: String(place + 1),
      VISIT_DAY: '7',
      VISIT_CNT: 0,
      PM_CNT: 0,
      LAST_VISIT_DT: '',
      LAST_ORDER_DT: '',
    })),
  );
  company.beats.push(...beats);
}
