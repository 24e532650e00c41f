import type { GentblRow, PartyRow, VisitRow } from '../../../src/session/rows';
import { getFormatDt, readDate } from '../../../src/platform/dates';
import type { Company } from '../../tables';

const day = 86_400_000;
const machines = ['CR-450', 'BF-120', 'AX-9'];
const fieldEditions = ['DORVIK', 'MARKETING', 'SUPERVISOR'];

/** More details of a party: machines, a group for messages and, for some parties, further contacts. */
function details(party: PartyRow, i: number): object {
  const kept = machines.slice(0, i % 3).map((MODELNO, place) => ({
    MODELNO,
    SERIALNO: `SN${20418000 + i * 10 + place}`,
    MREMARKS: place ? '' : 'Under warranty',
  }));
  return {
    DEPOALTNM: i % 2 ? 'Owner' : 'Store Manager',
    PGRP: ['VIP', 'DLR', 'CUS'][i % 3],
    RANGEADD: party.STATION,
    CONTACT: kept,
    ...(i % 4 === 1 && { CODE2: 'Farida', PAR2: `97${20011223 + i}`, BGRP2: 'Accounts' }),
    ...(i % 8 === 1 && { CODE3: 'Mohan Lal', PAR3: `96${20011223 + i}`, BGRP3: 'Technician' }),
  };
}

const on = (TYPE: string, names: string, PRODISC = 'Y'): GentblRow[] =>
  names.split(',').map(NAME => ({ TYPE, NAME, PRODISC }));

function formSettings(edition: string): GentblRow[] {
  const rules = on('CHECK FOR COMPANY', 'NEW PARTY WITH PHNO', 'N');
  if (!['DORVIK', 'SUPERVISOR'].includes(edition)) return rules;
  return [
    ...rules,
    ...on('PARTY VISIBLE ON/OFF', 'PERSON GRID,MACHINE,CODE2,CODE3,CODE4,PAR2,PAR3,PAR4,BGRP2,BGRP3,BGRP4'),
    ...(edition === 'DORVIK' ? [{ TYPE: 'PASSWORD FOR ATTENDANCE', PRODISC: 'Y', PRODCONS: 'DEPOT' }] : []),
  ];
}

/** Moves every third upcoming task to next month. In the field editions, all upcoming tasks get a follow-up action. */
function plan(visit: VisitRow, i: number, edition: string): void {
  if (visit.FOLLOWACTION === 'CLOSE' || readDate(visit.FOLLOWDT ?? '').getTime() < Date.now() + day) return;
  if (i % 3 === 0) visit.FOLLOWDT = visit.TARGET_DT = getFormatDt(readDate(visit.FOLLOWDT ?? '').getTime() + 30 * day);
  if (fieldEditions.includes(edition)) visit.FOLLOWACTION = ['CALL BACK', 'VISIT AGAIN', 'SEND QUOTATION'][i % 3];
}

/** Adds the data of parties and follow-ups to a demo company. */
export function addParties(company: Company): void {
  company.areas = { RAVI: ['Delhi', 'Jaipur'], AMIT: ['Maharashtra'], JOSEPH: ['Kochi', 'Chennai'] };
  company.login['complaint_hide'] = 'N';
  company.settings.push(...formSettings(company.edition));
  company.parties.forEach((party, i) => Object.assign(party, details(party, i)));
  company.visits.forEach((visit, i) => plan(visit, i, company.edition));
  if (company.edition !== 'COMPLAINT') return;
  for (const visit of company.visits) visit.CUST_COMPLAINT_NO = `C${visit.COMPLAINT_BLNO}`;
}
