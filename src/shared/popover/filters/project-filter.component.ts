import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { inputDate } from '../../../platform/dates';
import { FieldComponent } from '../../controls/field.component';
import { IconComponent } from '../../controls/icon.component';
import { IconButtonComponent } from '../../controls/icon-button.component';
import { DateFieldComponent } from '../dates/date-field.component';
import { Panel, PanelInputs } from '../panel';
import { mostDays } from './day-span';

export interface ProjectFilter {
  type: 'ABOVE TARGET' | 'NEAR TARGET' | 'TODAY TARGET' | 'FILTER DATE' | 'ASSIGN TASK' | 'OPEN CLOSED TASK';
  value?: string | number;
  fdt?: string;
  tdt?: string;
}
export type ProjectFilterResult = [ProjectFilter];

interface Filter {
  type: ProjectFilter['type'];
  caption: string;
  /**
   * The heading of the view that asks for the filter's value. A filter without a title needs no value and applies at
   * once.
   */
  title?: string;
  options?: { caption: string; value: string }[];
}

const filters: Filter[] = [
  {
    type: 'ASSIGN TASK',
    caption: 'Assign Tasks',
    title: 'Assign Tasks',
    options: [
      { caption: 'Allocated Tasks', value: 'ALLOCATED' },
      { caption: 'Not Allocated Tasks', value: 'NOT ALLOCATED' },
      { caption: 'All', value: 'ALL' },
    ],
  },
  {
    type: 'OPEN CLOSED TASK',
    caption: 'Open/Closed Tasks',
    title: 'Open/Close Tasks',
    options: [
      { caption: 'Open Tasks', value: 'OPEN' },
      { caption: 'Close Tasks', value: 'CLOSE' },
    ],
  },
  { type: 'ABOVE TARGET', caption: 'Above Target Date', title: 'Days above target date' },
  { type: 'NEAR TARGET', caption: 'Near Target Date', title: 'Days near target date' },
  { type: 'TODAY TARGET', caption: "Today's Task" },
  { type: 'FILTER DATE', caption: 'Filter By date', title: 'Filter By date' },
];

/** Narrows the project board by one filter at a time. */
@Component({
  selector: 'app-project-filter-panel',
  templateUrl: './project-filter.component.html',
  styles: `
    header {
      display: flex;
      align-items: center;
      gap: 4px;
      padding: 8px 8px 0;
    }
    h2:first-child {
      padding: 8px;
    }
  `,
  imports: [DateFieldComponent, FieldComponent, FormsModule, IconButtonComponent, IconComponent],
})
export class ProjectFilterComponent extends Panel<ProjectFilterResult> {
  protected readonly filters = filters;
  protected view?: Filter;
  protected days: number | null = 1;
  protected most?: number;
  protected from: string;
  protected to: string;

  constructor() {
    super();
    const { fd_fdt, td_tdt } = inject(PanelInputs);
    this.from = fd_fdt ? inputDate(fd_fdt) : '';
    this.to = td_tdt ? inputDate(td_tdt) : '';
  }

  choose(filter: Filter): void {
    if (!filter.title) return this.close([{ type: filter.type, value: '' }]);
    this.view = filter;
    this.days = 1;
    this.most = mostDays(this.user.project_status, filter.type === 'ABOVE TARGET');
  }

  done({ type }: Filter): void {
    const range = { fdt: this.from || undefined, tdt: this.to || undefined };
    this.close([{ type, ...(type === 'FILTER DATE' ? range : { value: this.days ?? undefined }) }]);
  }
}
