import { Component, computed, input, output } from '@angular/core';
import { VisitRow } from '../../../session/rows';
import { IconComponent } from '../../../shared/controls/icon.component';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { MoreRowsComponent, pagesOf } from '../../../shared/more-rows.component';
import { hasTableRoom } from '../../../shared/table-room';
import { MarkupDirective } from '../../thread/markup.directive';
import { headGroups, TaskColumn } from './task-columns';

/** What the heads of a table can do: sort it and lead to its filters. */
export interface TableTools {
  sortcol: string;
  sortbool: boolean;
}

/** Tasks with their dates and days: a table on a wide window, cards on a phone. */
@Component({
  selector: 'app-task-table',
  imports: [IconButtonComponent, IconComponent, MarkupDirective, MoreRowsComponent],
  templateUrl: './task-table.component.html',
  styleUrl: './task-table.component.scss',
})
export class TaskTableComponent {
  protected readonly hasTableRoom = hasTableRoom;
  readonly rows = input.required<VisitRow[]>();
  readonly columns = input.required<TaskColumn[]>();
  readonly person = input<'USR' | 'ALLOCATE_TO'>('USR');
  readonly tools = input<TableTools>();
  /** "open" tells when a task last moved, "closed" that it is done. */
  readonly state = input<'open' | 'closed'>();

  readonly edited = output<VisitRow>();
  readonly sorted = output<TaskColumn>();
  readonly projects = output();
  readonly people = output();

  protected readonly pages = pagesOf(this.rows);
  protected readonly groups = computed(() => headGroups(this.columns()));
  protected readonly personHead = computed(() => (this.person() === 'USR' ? 'Allocated By' : 'Allocated To'));

  protected order({ id }: TaskColumn): 'ascending' | 'descending' | null {
    const { sortcol, sortbool } = this.tools() ?? {};
    return !id || id !== sortcol ? null : sortbool ? 'ascending' : 'descending';
  }

  /** Zero is neither good nor late. */
  protected tone = (row: VisitRow, { show, tone }: TaskColumn): string => (Number(row[show]) && tone ? tone : '');
  protected label = ({ group, heading }: TaskColumn): string => (!heading || heading === 'Date' ? group : heading);
  protected texts = ({ NEWCHATDET }: VisitRow): string[] =>
    (NEWCHATDET ?? []).map(({ REMARK }) => String(REMARK ?? ''));
}
