import { getFormatDt } from '../../src/platform/dates';
import type { PartyRow, StationRow } from '../../src/session/rows';
import type { User } from '../tables';

const cities: [station: string, state: string, latitude: number, longitude: number][] = [
  ['New Delhi', 'Delhi', 28.6139, 77.209],
  ['Mumbai', 'Maharashtra', 19.076, 72.8777],
  ['Pune', 'Maharashtra', 18.5204, 73.8567],
  ['Surat', 'Gujarat', 21.1702, 72.8311],
  ['Jaipur', 'Rajasthan', 26.9124, 75.7873],
  ['Lucknow', 'Uttar Pradesh', 26.8467, 80.9462],
  ['Chennai', 'Tamil Nadu', 13.0827, 80.2707],
  ['Kochi', 'Kerala', 9.9312, 76.2673],
];

const first =
  `Adel,Kapoor,Verma,Shree,Modelwala,Riverside,Lotus,Anand,Crescent,Silver,Prakash,Coastal,Neelam,Everest,Banyan,
Orchid,Mehta,Regal,Sagar,Victoria`.split(/,\s*/);
const second = `Traders,Hardware,Stores,Pumps,& Sons,Textiles,Motors,Foods,Electricals,Agencies,Pharma,Interiors,Steel,
Packaging,Clinic`.split(/,\s*/);
const lanes = ['Station Road', 'Market Lane', 'M.G. Road', 'Industrial Area', 'Temple Street'];
const people = ['Anil', 'Kavita', 'Suresh', 'Divya', 'Imran', 'Pooja', 'George', 'Nisha'];

export const demoStations = (): StationRow[] => cities.map(([STATION, STATE]) => ({ STATION, STATE }));

/** Three hundred parties around the cities, each assigned to a user. */
export function demoParties(tenant: string, users: User[]): PartyRow[] {
  return Array.from({ length: 300 }, (_, i) => {
    const [STATION, STATE, latitude, longitude] = cities[i % cities.length];
    const name = `${first[i % first.length]} ${second[Math.floor(i / first.length) % second.length]}`;
    const near = (centre: number, salt: number): string => (centre + (((i * salt) % 97) - 48) / 1000).toFixed(6);
    return {
      PARTY: name,
      CODEC: String(1000 + i),
      CODE: `${tenant}${String(i).padStart(5, '0')}`,
      PARTYTYPE: i % 5 ? 'CUSTOMER' : 'LEAD',
      TERRITORY: i % 5 ? 'CUSTOMER' : 'LEAD',
      AGENT: users[i % users.length].USR,
      USR: users[i % users.length].USR,
      ENTDT: getFormatDt(Date.now() - i * 86_400_000),
      BGRP: 'CUS',
      ADD1: `${(i % 90) + 1}, ${lanes[i % lanes.length]}`,
      ADD2: 'Near City Mall',
      ADD3: '',
      ADD4: '',
      STATION,
      STATE,
      PINCODE: String(110001 + i),
      EMAIL: `${first[i % first.length].toLowerCase()}${i}@example.com`,
      PHONE: `98${String(20011223 + i * 7919).slice(0, 8)}`,
      MOBILE: '',
      PERSON: people[i % people.length],
      GSTIN: `07AABC${String(1000 + i)}1Z${i % 10}`,
      // Some parties have no position yet.
      LATITUDE: i % 7 === 3 ? null : near(latitude, 31),
      LONGITUDE: i % 7 === 3 ? null : near(longitude, 17),
      ALLOWED_MTR: '200',
      TERMS: '30',
      REMARK: '',
      REMARKS: '',
    };
  });
}
