import { Component, inject, OnDestroy } from '@angular/core';
import { SearchFieldComponent } from '../../../shared/search-field/search-field.component';
import { Masters } from '../../masters';
import { Picking } from '../../picking';
import { PictureDirective } from '../../../shared/photo/picture';

/** The categories as tiles; a tile opens the items of its category. */
@Component({
  selector: 'app-categories',
  imports: [PictureDirective, SearchFieldComponent],
  template: `
    <app-search-field placeholder="Search Category" (termChange)="masters.search_ctg($event)" />
    <div class="tiles">
      @for (category of masters.master; track category.CTG) {
        <button type="button" [title]="category.CTG ?? ''" (click)="picking.filter_product(category.CTG ?? '')">
          <img [appPicture]="category.CIMGS" alt="" loading="lazy" />
          {{ category.CTG }}
        </button>
      } @empty {
        <p class="empty">Nothing found. Try fewer letters.</p>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--gutter);
    }
    .tiles {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: 12px;
      margin-top: 16px;
    }
    @media (min-width: 768px) {
      .tiles {
        grid-template-columns: repeat(auto-fill, minmax(140px, 1fr));
      }
    }
    button {
      display: flex;
      flex-direction: column;
      gap: 8px;
      align-items: center;
      padding: 14px 4px;
      border: 1px solid var(--line);
      border-radius: var(--radius);
      background: var(--card);
      font-weight: 600;
      overflow-wrap: anywhere;
    }
    button:hover {
      border-color: var(--prim-clr);
    }
    img {
      width: 64px;
      height: 64px;
      border-radius: 50%;
      background: var(--page);
      object-fit: cover;
    }
    .empty {
      grid-column: 1 / -1;
    }
  `,
})
export class CategoriesComponent implements OnDestroy {
  protected readonly masters = inject(Masters);
  protected readonly picking = inject(Picking);

  /** Ends the search. If it left only one category, the button that opens the categories would be hidden. */
  ngOnDestroy(): void {
    this.masters.cancel_ctg();
  }
}
