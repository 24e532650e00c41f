import { Component, computed, input } from '@angular/core';
import type { RequisitionItemRow } from '../../session/rows/orders';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';

export interface ItemGroup {
  REMARK?: string | null;
  DETAIL?: (RequisitionItemRow & { CHK?: boolean })[];
}

/** All items of a department with their ticks, category by category. */
@Component({
  selector: 'app-item-checklist',
  imports: [MoreRowsComponent],
  template: `
    @for (row of rows.rows(); track $index) {
      @if (row.item; as item) {
        <label class="row">
          <input type="checkbox" [checked]="item.CHK" (change)="item.CHK = !item.CHK" />
          <span class="grow">{{ item.NAME }}</span>
        </label>
      } @else {
        <h3>{{ row.heading }}</h3>
      }
    } @empty {
      <p class="empty">This department has no items.</p>
    }
    @if (rows.hasMore()) {
      <app-more-rows (more)="rows.more()" />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(280px, 100%), 1fr));
    }
    h3,
    .empty,
    app-more-rows {
      grid-column: 1 / -1;
    }
    h3 {
      position: sticky;
      top: 0;
      z-index: 1;
      margin: 0;
      padding: 12px 16px;
      border-bottom: 1px solid var(--line);
      background: var(--page);
    }
    .row {
      cursor: pointer;
    }
    input {
      width: 22px;
      height: 22px;
      accent-color: var(--prim-clr);
    }
  `,
})
export class ItemChecklistComponent {
  readonly groups = input.required<ItemGroup[]>();
  private readonly all = computed(() =>
    this.groups().flatMap(({ REMARK, DETAIL }) => [
      { heading: REMARK, item: undefined },
      ...(DETAIL ?? []).map(item => ({ heading: '', item })),
    ]),
  );
  protected readonly rows = pagesOf(this.all);
}
