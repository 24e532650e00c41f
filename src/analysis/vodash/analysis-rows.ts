import { sum } from '../../platform/money';
import type { AnalysisDateRow, AnalysisReply, AnalysisUserRow } from '../../session/rows/analysis';
import type { VisitRow } from '../../session/rows/visits';

export const sumOf = (rows: { CNT: number | string }[]): number => sum(rows.map(({ CNT }) => CNT));

function indexed<T>(rows: T[], nameOf: (row: T) => string): Map<string, T[]> {
  const index = new Map<string, T[]>();
  for (const row of rows) {
    const held = index.get(nameOf(row));
    if (held) held.push(row);
    else index.set(nameOf(row), [row]);
  }
  return index;
}

/** The response to an analysis. Its rows are grouped by user once, since there may be a hundred thousand. */
export class AnalysisRows {
  readonly users: AnalysisUserRow[];
  readonly visits: VisitRow[];
  readonly total: number;
  private readonly days: Map<string, AnalysisDateRow[]>;
  private readonly own: Map<string, VisitRow[]>;

  /** `whose` is the column with the user: tasks that were allocated to colleagues count for those who got them. */
  constructor(answer: AnalysisReply = {}, whose: 'USR' | 'ALLOCATE_TO' = 'USR') {
    this.users = answer.USRWISECOUNT ?? [];
    this.visits = answer.VISITS ?? [];
    this.total = sumOf(this.users);
    this.days = indexed(answer.DATEUSRWISECOUNT ?? [], ({ FDO }) => FDO);
    this.own = indexed(this.visits, row => row[whose] ?? '');
  }

  daysOf = (user: string): AnalysisDateRow[] => this.days.get(user) ?? [];
  visitsOf = (user: string): VisitRow[] => this.own.get(user) ?? [];
}
