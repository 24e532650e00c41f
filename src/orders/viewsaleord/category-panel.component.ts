import { Component, computed, input, output, signal } from '@angular/core';
import { filter } from '../../platform/rows';
import type { PosCategoryRow } from '../../session/rows/orders';
import { PictureDirective } from '../../shared/photo/picture';
import { SearchFieldComponent } from '../../shared/search-field/search-field.component';

/** Shows the categories as tiles. The orders can be filtered by one of them. */
@Component({
  selector: 'app-category-panel',
  imports: [PictureDirective, SearchFieldComponent],
  template: `
    <app-search-field placeholder="Search Category" [(term)]="dx_ctg" />
    <div class="tiles">
      @for (row of master(); track $index) {
        <button class="card" type="button" [class.chosen]="row.CTG === chosen()" (click)="picked.emit(row.CTG ?? '')">
          <img [appPicture]="row.CIMGS" alt="" loading="lazy" />
          {{ row.CTG }}
        </button>
      } @empty {
        <p class="empty">
          {{ rows().length ? 'Nothing matches. Check the spelling.' : 'There are no categories yet.' }}
        </p>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      padding: 12px var(--gutter);
    }
    .tiles {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: 12px;
      margin-top: 12px;
    }
    .card {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: 8px;
      padding: 12px 8px;
      font-size: 13px;
      font-weight: 600;
      overflow-wrap: anywhere;
    }
    .card:hover,
    .chosen {
      border-color: var(--prim-clr);
    }
    img {
      width: 64px;
      height: 64px;
      object-fit: contain;
    }
    .empty {
      grid-column: 1 / -1;
    }
    @media (min-width: 768px) {
      .tiles {
        grid-template-columns: repeat(auto-fill, minmax(140px, 1fr));
      }
    }
  `,
})
export class CategoryPanelComponent {
  readonly rows = input.required<PosCategoryRow[]>();
  readonly chosen = input('');
  readonly picked = output<string>();
  protected readonly dx_ctg = signal('');
  protected readonly master = computed(() => filter(this.rows(), ['CTG'], this.dx_ctg()));
}
