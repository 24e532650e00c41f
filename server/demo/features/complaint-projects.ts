import { getDtTmNew, getFormatDt } from '../../../src/platform/dates';
import type { GentblRow, PartyRow } from '../../../src/session/rows';
import type { Company } from '../../tables';

const day = 86_400_000;

/** The call type, the milestone, and the type of project if only one has this milestone. */
const milestones: [type: string, name: string, project?: string][] = [
  ['DESIGN', 'Site survey'],
  ['DESIGN', 'Drawings approved'],
  ['CIVIL', 'Foundation laid', 'CONSTRUCTION'],
  ['CIVIL', 'Brickwork finished', 'CONSTRUCTION'],
  ['FITOUT', 'Insulation panels', 'INTERIOR'],
  ['FITOUT', 'Cooling units fixed', 'INTERIOR'],
  ['HANDOVER', 'Final inspection'],
  ['HANDOVER', 'Papers handed over'],
];

interface DemoProject {
  party: PartyRow;
  /** The allocated milestones: position, user, days since the allocation, last remark, and whether it is closed. */
  work: [place: number, to: string, ago: number, said?: string, closed?: boolean][];
}

const projects = (tenant: string): DemoProject[] => [
  {
    party: { PARTY: 'Riverside Office Tower', GSTIN: 'ROT', TERRITORY: 'CONSTRUCTION', CODE: `${tenant}P1` },
    work: [
      [0, 'AMIT', 40, 'Survey done, plan sent to the architect', true],
      [1, 'SUNIL', 32, 'Approved with two changes', true],
      [2, 'AMIT', 20, 'Second pour on Friday'],
      [3, 'SUNIL', 6],
    ],
  },
  {
    party: { PARTY: 'Cold Store, West Gate', GSTIN: 'CSW', TERRITORY: 'INTERIOR', CODE: `${tenant}P2` },
    work: [
      [0, 'SUNIL', 25, 'Measured, floor slopes by 2 cm', true],
      [4, 'AMIT', 12, 'Truck comes on Monday'],
      [5, 'AMIT', 3],
    ],
  },
];

function addProject(company: Company, { party, work }: DemoProject): void {
  const like = company.parties[0];
  company.parties.unshift({ ...like, ...party, CODEC: party.GSTIN, PARTYTYPE: party.TERRITORY, PHONE: '9820055107' });
  for (const [i, ALLOCATE_TO, ago, said, closed] of work) {
    const [CTYPE, NAME] = milestones[i];
    const k = milestones.slice(0, i + 1).filter(([type]) => type === CTYPE).length;
    const given = Date.now() - ago * day;
    const [SNO, COMPLAINT_NO, PARTY] = [next(company, 'SNO'), `${party.GSTIN}-${CTYPE}-${k}`, party.PARTY ?? ''];
    const told = { COMPLAINT_NO, ALLOCATE_TO, DT: getFormatDt(given), DTTM: getDtTmNew(given) };
    company.milestones.push({ COMPLAINT_NO, PARTY, CTYPE, NAME, REMARKS: `${k}#${NAME}`, ALLOC_DATE: told.DT });
    company.entries.push({ ...told, USR: 'RAVI', FOLLOWACTION: 'MEETING', REMARKS: NAME });
    const last = given + Math.ceil(ago / 2) * day;
    const FOLLOWACTION = closed ? 'CLOSE' : 'MEETING';
    if (said) {
      const at = { DT: getFormatDt(last), DTTM: getDtTmNew(last) };
      company.entries.push({ ...told, ...at, USR: ALLOCATE_TO, FOLLOWACTION, REMARKS: said });
    }
    company.visits.push({
      ...told,
      SNO,
      MIN_SNO: SNO,
      USR: 'RAVI',
      PARTY,
      PHONE: '9820055107',
      STATION: like.STATION,
      REMARKS: NAME,
      FOLLOWACTION,
      FOLLOWDT: getFormatDt(Date.now() + day),
      FOLLOW_TM: '10:00:00',
      TARGET_DT: getFormatDt(given + 18 * day),
      CURRENTCALL_TYPE: CTYPE,
      COMPLAINT_BLNO: next(company, 'COMPLAINT'),
      FOLLOWUP_USER: '',
      CLOSE_USR: closed ? ALLOCATE_TO : '',
      CLOSE_DT: closed ? getFormatDt(last) : '',
      OTP: '',
    });
  }
}

function next({ counters }: Company, counter: string): string {
  counters[counter]++;
  return String(counters[counter]);
}

export function addProjects(company: Company): void {
  const types: GentblRow[] = milestones.map(([NAME, PRODISC, YRNREG = null]) => ({
    TYPE: 'CURRENT CALL TYPE',
    NAME,
    PRODISC,
    YRNREG,
    COPYREG: 'N',
    OTHREG: null,
    PREREG: null,
    BLNO: '1',
  }));
  const kinds = ['CONSTRUCTION', 'INTERIOR'].map(NAME => ({
    TYPE: 'WEBDEALER CTG',
    NAME,
    PRODISC: '',
    PRODCONS: 'LIST',
  }));
  company.settings = [
    ...company.settings.filter(({ TYPE }) => TYPE !== 'CURRENT CALL TYPE'),
    ...types,
    ...kinds,
    { TYPE: 'FOLLOWUP ACTION', NAME: 'MEETING', YREGISTER: 'Y' },
  ];
  for (const project of projects(company.tenant).reverse()) addProject(company, project);
  company.counters['PARTY'] += 2;
}
