import { computed, signal } from '@angular/core';
import { SortKind, sort_data } from '../../../../platform/rows';
import { AnyRow, VisitRow } from '../../../../session/rows';
import { Column } from '../../../table/column';
import { matchRows } from '../../../table/match-rows';

/** The columns that are searched. `VisitRowsComponent` also shows them. */
export const analysisColumns: Column[] = [
  { heading: 'Party', show: 'PARTY' },
  { heading: 'Date', show: 'DT' },
  { heading: 'User', show: 'USR' },
  { heading: 'Remarks', show: 'REMARKS', written: true },
  { heading: 'Product', show: 'PRODUCT' },
  { heading: 'In Time', show: 'INTIME' },
  { heading: 'Out Time', show: 'OUTTIME' },
  { heading: 'Followup Date', show: 'FOLLOWUPDT' },
  { heading: 'Followup Action', show: 'FOLLOWUPACTION' },
  { heading: 'Allocate To', show: 'ALLOCATE_TO' },
  { heading: 'Image', show: 'IMGTYP' },
];
const searched = analysisColumns.map(({ show }) => show as string);

export type FilterColumn = 'USR' | 'CURRENTCALL_TYPE' | 'FOLLOWUPACTION';

interface Order {
  column: keyof VisitRow & string;
  kind: SortKind;
}

/** Visit rows with the user's search, filter and order. */
export class RowsView {
  readonly term = signal('');
  readonly filter = signal<{ column: FilterColumn; value: string } | undefined>(undefined);
  private readonly order = signal<Order | undefined>(undefined);
  private readonly ascending = signal({ string: false, number: false, date: false });
  readonly rows = signal<VisitRow[]>([]);
  readonly dateUp = computed(() => this.ascending().date);

  private readonly ordered = computed(() => {
    const order = this.order();
    return order ? sort_data([...this.rows()], order.column, order.kind, this.ascending()[order.kind]) : this.rows();
  });
  private readonly filtered = computed(() => {
    const filter = this.filter();
    return filter ? this.ordered().filter(row => passes(row, filter.column, filter.value)) : this.ordered();
  });
  readonly shown = computed(() => matchRows(this.filtered(), searched, this.term()));

  constructor(rows: VisitRow[] = []) {
    this.rows.set(rows);
  }

  /** Sorts by a column, in the other direction each time. The text columns share one direction. */
  sort(column: 'DT' | 'USR' | 'PARTY'): void {
    const kind = column === 'DT' ? 'date' : 'string';
    this.ascending.update(held => ({ ...held, [kind]: !held[kind] }));
    this.order.set({ column, kind });
  }

  save(sno: VisitRow['SNO'], saved: VisitRow): void {
    this.rows.update(rows => rows.map(row => (row.SNO === sno ? { ...row, ...saved } : row)));
  }

  /** For a task that was closed or reopened, and so counts elsewhere in the analysis. */
  remove(sno: VisitRow['SNO']): void {
    this.rows.update(rows => rows.filter(({ SNO }) => SNO !== sno));
  }
}

function passes(row: VisitRow, column: FilterColumn, value: string): boolean {
  const held = (row[column] ?? '').toLowerCase();
  return column === 'USR' && value ? held.includes(value.toLowerCase()) : held === value.toLowerCase();
}

/** The choices of a filter. Rows without a user are offered as a user without a name. */
export function choicesOf(rows: VisitRow[], column: FilterColumn): { NAME: string }[] {
  const values = column === 'USR' ? rows.map(({ USR }) => USR ?? '') : rows.flatMap(row => row[column] ?? []);
  const choices = [...new Set(values)].map(NAME => ({ NAME }));
  return column === 'USR' ? sort_data(choices, 'NAME', 'string', true) : choices;
}

export const oneRowPerTask = (rows: VisitRow[]): VisitRow[] => rows.filter(({ SNO, MIN_SNO }) => SNO === MIN_SNO);

/**
 * Adds the company's labels to a complaint's details: as a list in `COM_DETAIL`, and before each value in
 * `COMP_DETAIL`. The amount that a feedback collected (`DESCP7`) stays a plain amount. Returns a copy, since the same
 * row may come again.
 */
export function labelDetails(row: VisitRow, labels: AnyRow[]): VisitRow {
  const [first, ...others] = row.COMP_DETAIL ?? [];
  if (!row.COMP_DETAIL) return row;
  if (!first) return { ...row, COM_DETAIL: [] };
  const known = labels.filter(({ NAME }) => String(NAME) in first);
  const own = row.COMPLAINT_NO === first['VISIT_CALLNO'];
  const collected = !!row.FEEDBACK && !['0', 'undefined'].includes(row.FEEDBACK);
  const labelled = known
    .filter(({ NAME }) => first[String(NAME)] != null && !(collected && NAME === 'DESCP7'))
    .map(({ NAME, LABEL }) => [NAME, `${LABEL}: ${first[String(NAME)]}`]);
  return {
    ...row,
    COM_DETAIL: own ? known.map(label => ({ ...label, FVALUE: first[String(label['NAME'])] })) : [],
    COMP_DETAIL: [{ ...first, ...Object.fromEntries(labelled) }, ...others],
  };
}
