import { Component, input, output } from '@angular/core';
import { toInitialCap } from '../../../platform/text';
import { VisitRow } from '../../../session/rows';
import { MoreRowsComponent, pagesOf } from '../../../shared/table/more-rows.component';

/** The tasks of a status list as cards, for phones. A tap opens a task. */
@Component({
  selector: 'app-card-list',
  imports: [MoreRowsComponent],
  template: `
    @for (row of pages.rows(); track row) {
      <button class="row" type="button" (click)="opened.emit(row)">
        <span class="day">
          <strong>{{ row.SHOWDT1 }}</strong>
          {{ row.SHOWDT2 }}
        </span>
        <span class="grow">
          <strong class="brief">{{ text(row) }}</strong>
          <span class="faint">{{ about(row) }}</span>
        </span>
        @if (over(row); as days) {
          <span class="late">{{ days }}&nbsp;{{ days === 1 ? 'day' : 'days' }} over</span>
        }
      </button>
    }
    @if (pages.hasMore()) {
      <app-more-rows (more)="pages.more()" />
    }
  `,
  styles: `
    .late {
      flex: none;
      width: min-content;
      font-size: 13px;
      text-align: end;
    }
    .day {
      flex: none;
      width: 48px;
      color: var(--faint-txt-clr);
      font-size: 13px;
      line-height: 1.2;
      text-align: center;

      strong {
        color: var(--prim-clr);
        font-size: 20px;
      }
    }
  `,
})
export class CardListComponent {
  readonly rows = input.required<VisitRow[]>();
  readonly opened = output<VisitRow>();
  protected readonly pages = pagesOf(this.rows);

  protected text = ({ REMARKS, PARTY }: VisitRow): string => toInitialCap((REMARKS || PARTY || '').trim());
  protected about = ({ REMARKS, PARTY, SHOWTM }: VisitRow): string =>
    [REMARKS && PARTY, SHOWTM].filter(Boolean).join(' · ');
  /** The number of days since the follow-up date that the card shows. */
  protected over = ({ F_OVER_DAYS }: VisitRow): number => Number(F_OVER_DAYS) || 0;
}
