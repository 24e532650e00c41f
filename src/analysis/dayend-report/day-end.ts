import { sum } from '../../platform/money';
import type { ReportDayBlock, ReportUserBlock, ReportVisitRow } from '../../session/rows/analysis';

const labelled = (label: string, value?: string | null): string => (value ? `${label} : ${value}` : '');
const amount = (value?: number | string | null): number | string => (value && Number(value) !== 0 ? value : '');

interface DayEndVisit extends Pick<ReportVisitRow, 'DEVICEDT' | 'PARTY' | 'FOLLOWUPDT' | 'FOLLOWUPACTION'> {
  GPS: 'Y' | 'N';
  /** The remarks at check-in and check-out, the manager's instruction, and the machine. */
  notes: string[];
  DISTANCE: number | string;
  DISTAMT: number | string;
}

export interface DayEndDay {
  DT: string;
  visits: DayEndVisit[];
  EXPENSES: NonNullable<ReportDayBlock['EXPENSES']>;
  TOTDIS: string;
  TOTAMT: string;
}

/** Prepares a visit for the report. The start of the day has only a check-in remark, the end only one at check-out. */
function shownVisit(row: ReportVisitRow): DayEndVisit {
  const { DEVICEDT, PARTY, FOLLOWUPDT, FOLLOWUPACTION } = row;
  return {
    DEVICEDT,
    PARTY,
    FOLLOWUPDT,
    FOLLOWUPACTION,
    GPS: row.LATITUDE != null && row.LONGITUDE !== '' ? 'Y' : 'N',
    notes: [
      PARTY === 'End of Day' ? '' : labelled('In', row.REMARKS),
      PARTY === 'Start of Day' ? '' : labelled('Out', row.CHECKOUTRMK),
      labelled('Manager Inst', row.EXTREM2),
      row.MACHINE_NO ? `Model No. : ${row.MACHINE_NO}Sno : ${row.MACHINE_CODE ?? ''}` : '',
    ].filter(Boolean),
    DISTANCE: amount(row.DIST_MTR),
    DISTAMT: amount(row.DISTANCE_AMT),
  };
}

function shownDay({ DT, DETAILS, EXPENSES }: ReportDayBlock): DayEndDay {
  const visits = DETAILS.map(shownVisit);
  const total = (column: 'DISTANCE' | 'DISTAMT'): string => sum(visits.map(visit => visit[column])).toFixed(2);
  return { DT, visits, EXPENSES: EXPENSES ?? [], TOTDIS: total('DISTANCE'), TOTAMT: total('DISTAMT') };
}

export const dayEnds = (users: ReportUserBlock[]): { USR: string; days: DayEndDay[] }[] =>
  users.map(({ USR, USRDET }) => ({ USR, days: USRDET.map(shownDay) }));
