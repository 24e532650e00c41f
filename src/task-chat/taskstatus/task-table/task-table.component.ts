import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input, output } from '@angular/core';
import { VisitRow } from '../../../session/rows';
import { CardTool, CardToolsComponent } from '../../../shared/table/card-tools.component';
import { IconComponent } from '../../../shared/controls/icon.component';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { MoreRowsComponent, pagesOf } from '../../../shared/table/more-rows.component';
import { hasTableRoom } from '../../../shared/table/table-room';
import { MarkupDirective } from '../../thread/markup.directive';
import type { ListFilter } from '../status-lists';
import { headGroups, TaskColumn, whatOf } from './task-columns';

/** The current sort order. Only a table that is given one can be sorted and filtered by its headings. */
export interface TableTools {
  sortcol: string;
  sortbool: boolean;
}

/** Tasks with their dates and days: as a table on wide screens, otherwise as cards. */
@Component({
  selector: 'app-task-table',
  imports: [
    CardToolsComponent,
    IconButtonComponent,
    IconComponent,
    MarkupDirective,
    MoreRowsComponent,
    NgTemplateOutlet,
  ],
  templateUrl: './task-table.component.html',
  styleUrl: './task-table.component.scss',
})
export class TaskTableComponent {
  protected readonly hasTableRoom = hasTableRoom;
  readonly rows = input.required<VisitRow[]>();
  readonly columns = input.required<TaskColumn[]>();
  readonly person = input<'USR' | 'ALLOCATE_TO'>('USR');
  readonly tools = input<TableTools>();
  readonly filteredBy = input<ListFilter>();
  /** "open" shows when each task last moved, "closed" marks each task as closed. */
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

  /** The filters of the table's headings, as buttons for the cards */
  protected get filters(): CardTool[] {
    return [
      {
        label: this.personHead(),
        icon: 'person-outline',
        inForce: this.filteredBy() === 'USER',
        use: () => this.people.emit(),
      },
      {
        label: 'Project / Department',
        icon: 'list-outline',
        inForce: this.filteredBy() === 'PROJECT',
        use: () => this.projects.emit(),
      },
    ];
  }

  protected get sorts(): CardTool[] {
    return this.columns()
      .filter(({ id }) => id)
      .map(column => ({
        label: `${whatOf(this.columns(), column)} ${column.heading}`,
        icon: this.order(column) === 'ascending' ? 'caret-up-outline' : 'caret-down-outline',
        inForce: this.order(column) !== null,
        use: () => this.sorted.emit(column),
      }));
  }

  /** The colour class of a value. Zero has none. */
  protected tone = (row: VisitRow, { show, tone }: TaskColumn): string => (Number(row[show]) && tone ? tone : '');
  protected label = ({ group, heading }: TaskColumn): string => (!heading || heading === 'Date' ? group : heading);
  protected texts = ({ NEWCHATDET }: VisitRow): string[] =>
    (NEWCHATDET ?? []).map(({ REMARK }) => String(REMARK ?? ''));
}
