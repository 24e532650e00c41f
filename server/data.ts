import { randomBytes } from 'node:crypto';
import type { GentblRow, PartyRow, VisitRow } from '../src/session/rows';
import { demoCompanies } from './demo/companies';
import { memoryFiles } from './files';
import { complaintText, isMilestone } from './scripts/complaint-entries';
import { dated } from './scripts/visit-table';
import { findParty } from './party-table';
import type { Company, Data } from './tables';

export const freshData = (): Data => ({
  secret: randomBytes(32).toString('hex'),
  companies: demoCompanies(),
  handles: {},
  outbox: [],
  files: memoryFiles(),
});

/** Corrects the party where days begin: older servers kept its former name in the settings when it was renamed. */
const withBase = (company: Company, row: GentblRow): GentblRow =>
  row.TYPE === 'FOLLOWUP ACTION' ? { ...row, PRODISC: findParty({ company }, row.PRODISC)?.PARTY ?? row.PRODISC } : row;

/** Corrects ratings: older servers stored them only in FEEDBACK, and kept them when a complaint was reopened. */
function withRating({ FEEDBACK, FOLLOWACTION }: VisitRow): VisitRow {
  if (!Number(FEEDBACK)) return {};
  return FOLLOWACTION === 'CLOSE' ? { RATING: FEEDBACK } : { FEEDBACK: '0', RATING: '' };
}

/** Restores a milestone's name: older servers appended remarks to it. */
const withName = (company: Company, row: VisitRow): VisitRow =>
  isMilestone({ company }, row) ? { REMARKS: complaintText({ company }, row) } : {};

/**
 * Upgrades saved data to this server's version: adds the tables, user columns and types of settings that it lacks, and
 * sets the machine's present time zone.
 */
export function broughtUp(saved: Data): Data {
  const fresh = freshData();
  const companies = fresh.companies.map(company => {
    const held = saved.companies.find(({ tenant }) => tenant === company.tenant);
    if (!held) return company;
    const phones = new Map<PartyRow['PARTY'], PartyRow['PHONE']>();
    // If two parties have the same name, their visits keep the phone that they have.
    for (const { PARTY, PHONE } of held.parties) phones.set(PARTY, phones.has(PARTY) ? '' : PHONE);
    // Older servers stored here how each user is notified of tasks. The users table holds this now.
    const settings = held.settings.filter(({ TYPE }) => TYPE !== 'TASK TELEGRAM');
    const known = new Set(settings.map(({ TYPE }) => TYPE));
    return {
      ...company,
      ...held,
      login: { ...company.login, ...held.login, timezone: company.login.timezone },
      users: held.users.map(user => ({ ...company.users.find(({ USR }) => USR === user.USR), ...user })),
      settings: [
        ...settings.map(row => withBase(held, row)),
        ...company.settings.filter(({ TYPE }) => !known.has(TYPE)),
      ],
      counters: { ...company.counters, ...held.counters },
      // Older servers stored missing dates as "NaN-undefined-NaN", and kept a customer's former phone in visits.
      visits: held.visits.map(row => ({
        ...row,
        ...(row.FOLLOWDT && { FOLLOWDT: dated(row.FOLLOWDT) }),
        ...withRating(row),
        ...withName({ ...company, ...held }, row),
        PHONE: phones.get(row.PARTY) || row.PHONE,
      })),
    };
  });
  return { ...fresh, ...saved, companies };
}
