import { Component, computed, input } from '@angular/core';
import { AnyRow, VisitRow } from '../../../../session/rows';
import { Column } from '../../../table/column';
import { LongTextComponent } from '../../../table/long-text.component';
import { MarkDirective } from '../../../table/mark.directive';
import { MoreRowsComponent, pagesOf } from '../../../table/more-rows.component';
import { PickTableComponent } from '../../../table/pick-table.component';
import { hasTableRoom } from '../../../table/table-room';
import { analysisColumns } from './analysis-rows';

/** A complaint's details with the company's labels, if the rows have any. */
const details: Column = {
  heading: 'Complaint',
  show: row =>
    ((row['COM_DETAIL'] ?? []) as AnyRow[])
      .filter(({ FVALUE }) => (FVALUE ?? '') !== '')
      .map(({ LABEL, FVALUE }) => `${LABEL}: ${FVALUE}`)
      .join(', '),
};

/** Visits and complaints: a table on desktops, cards where a table doesn't fit. */
@Component({
  selector: 'app-visit-rows',
  imports: [LongTextComponent, MarkDirective, MoreRowsComponent, PickTableComponent],
  styleUrl: './visit-rows.component.scss',
  template: `
    @if (hasTableRoom()) {
      <app-pick-table [columns]="columns()" [rows]="rows()" [term]="term()" [shownOnly]="true" />
    } @else {
      <div class="cards">
        @for (row of pages.rows(); track $index) {
          <article class="card">
            <header>
              <h3><span [appMark]="row.PARTY" [term]="term()"></span></h3>
              <span class="faint" [appMark]="row.DT" [term]="term()"></span>
            </header>
            @if (row.REMARKS) {
              <app-long-text [text]="row.REMARKS" [term]="term()" />
            }
            <div class="facts-line">
              @for (column of columns(); track column) {
                @let text = textOf(column, row);
                @if (text && !above.includes(column.show)) {
                  <span>{{ column.heading }}: <span [appMark]="text" [term]="term()"></span></span>
                }
              }
            </div>
          </article>
        }
      </div>
      @if (pages.hasMore()) {
        <app-more-rows (more)="pages.more()" />
      }
    }
  `,
})
export class VisitRowsComponent {
  protected readonly hasTableRoom = hasTableRoom;
  readonly rows = input.required<VisitRow[]>();
  readonly term = input('');
  protected readonly pages = pagesOf(this.rows);
  protected readonly columns = computed(() =>
    this.rows().some(({ COM_DETAIL }) => COM_DETAIL?.length) ? [...analysisColumns, details] : analysisColumns,
  );

  /** The columns that a card shows first, without a label. */
  protected readonly above: Column['show'][] = ['PARTY', 'DT', 'REMARKS'];
  protected textOf = ({ show }: Column, row: VisitRow): unknown =>
    typeof show === 'string' ? row[show as keyof VisitRow] : show?.(row);
}
