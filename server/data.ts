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

/** Older servers left the settings with the former name of the party at which days begin. */
const withBase = (company: Company, row: GentblRow): GentblRow =>
  row.TYPE === 'FOLLOWUP ACTION' ? { ...row, PRODISC: findParty({ company }, row.PRODISC)?.PARTY ?? row.PRODISC } : row;

/** Older servers kept a customer's rating where nobody reads it, also while his complaint was open again. */
function withRating({ FEEDBACK, FOLLOWACTION }: VisitRow): VisitRow {
  if (!Number(FEEDBACK)) return {};
  return FOLLOWACTION === 'CLOSE' ? { RATING: FEEDBACK } : { FEEDBACK: '0', RATING: '' };
}

/** Older servers wrote some remarks below a milestone's name. */
const withName = (company: Company, row: VisitRow): VisitRow =>
  isMilestone({ company }, row) ? { REMARKS: complaintText({ company }, row) } : {};

/**
 * Saved work under today's server: it may lack newer tables, columns of users and types of settings, and the machine's
 * time zone may have changed.
 */
export function broughtUp(saved: Data): Data {
  const fresh = freshData();
  const companies = fresh.companies.map(company => {
    const held = saved.companies.find(({ tenant }) => tenant === company.tenant);
    if (!held) return company;
    const phones = new Map<PartyRow['PARTY'], PartyRow['PHONE']>();
    // Of a name that two parties have, each record keeps its own phone.
    for (const { PARTY, PHONE } of held.parties) phones.set(PARTY, phones.has(PARTY) ? '' : PHONE);
    // Older servers kept there how each user is told of tasks.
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
      // Older servers kept a missing date as it came, and a customer's former phone.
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
