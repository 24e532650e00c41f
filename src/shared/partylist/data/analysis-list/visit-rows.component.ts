import { Component, computed, inject, input } from '@angular/core';
import { AnyRow, VisitRow } from '../../../../session/rows';
import { UserService } from '../../../../session/user/user.service';
import { MarkDirective } from '../../../mark.directive';
import { MoreRowsComponent, pagesOf } from '../../../more-rows.component';
import { Column } from '../../modes';
import { PickTableComponent } from '../../pick-table/pick-table.component';
import { analysisColumns } from './analysis-rows';

/** A complaint's details under the company's labels, where the list was opened for them. */
const details: Column = {
  heading: 'Complaint',
  show: row => ((row['COM_DETAIL'] ?? []) as AnyRow[]).map(({ LABEL, FVALUE }) => `${LABEL}: ${FVALUE}`).join(', '),
};

/** Visits and complaints with whatever they hold: a table on desktops, cards elsewhere. */
@Component({
  selector: 'app-visit-rows',
  imports: [MarkDirective, MoreRowsComponent, PickTableComponent],
  styleUrl: './visit-rows.component.scss',
  template: `
    @if (user.varplatform === 'core') {
      <app-pick-table [columns]="columns()" [rows]="rows()" [term]="term()" [shownOnly]="true" />
    } @else {
      @for (row of pages.rows(); track $index) {
        <article class="card">
          <h3><span [appMark]="row.PARTY" [term]="term()"></span></h3>
          <dl>
            @for (column of columns(); track column) {
              @let text = textOf(column, row);
              @if (text && column.show !== 'PARTY') {
                <dt>{{ column.heading }}</dt>
                <dd [appMark]="text" [term]="term()"></dd>
              }
            }
          </dl>
        </article>
      }
      @if (pages.hasMore()) {
        <app-more-rows (more)="pages.more()" />
      }
    }
  `,
})
export class VisitRowsComponent {
  protected readonly user = inject(UserService);
  readonly rows = input.required<VisitRow[]>();
  readonly term = input('');
  protected readonly pages = pagesOf(this.rows);
  protected readonly columns = computed(() =>
    this.rows().some(({ COM_DETAIL }) => COM_DETAIL?.length) ? [...analysisColumns, details] : analysisColumns,
  );

  protected textOf = ({ show }: Column, row: VisitRow): unknown =>
    typeof show === 'string' ? row[show as keyof VisitRow] : show?.(row);
}
