import { Component, input } from '@angular/core';
import { GentblRow } from '../../../../session/rows';
import { MoreRowsComponent, pagesOf } from '../../../table/more-rows.component';

const fields = {
  Prodisc: 'PRODISC',
  Prodcons: 'PRODCONS',
  Yregister: 'YREGISTER',
  Othreg: 'OTHREG',
  Prereg: 'PREREG',
  Yrnreg: 'YRNREG',
} as const;

/** The rows of one settings group, each with the columns that aren't empty. */
@Component({
  selector: 'app-settings-rows',
  imports: [MoreRowsComponent],
  styles: `
    p {
      margin: 0;
      padding: 8px 16px 8px 32px;
      border-bottom: 1px solid var(--line);
      overflow-wrap: anywhere;
    }
    .count {
      color: var(--sec-clr);
    }
    .line {
      display: block;
    }
  `,
  template: `
    @for (row of pages.rows(); track $index) {
      <p>
        @if (row.NAME) {
          <span class="count">{{ $index }}</span> Name: {{ row.NAME }}
        }
        @for (field of filled(row); track field) {
          <span class="line">{{ field }}</span>
        }
      </p>
    }
    @if (pages.hasMore()) {
      <app-more-rows (more)="pages.more()" />
    }
  `,
})
export class SettingsRowsComponent {
  readonly rows = input.required<GentblRow[]>();
  protected readonly pages = pagesOf(this.rows);

  protected filled = (row: GentblRow): string[] =>
    Object.entries(fields).flatMap(([label, column]) => (row[column] ? `${label}: ${row[column]}` : []));
}
