import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { AnyRow } from '../../session/rows';
import { IconComponent } from '../controls/icon.component';
import { LongTextComponent } from './long-text.component';
import { MarkDirective } from './mark.directive';
import { MoreRowsComponent, pagesOf } from './more-rows.component';
import { Column } from './column';

/** A table from which a tap or Enter picks a row, unless it is `shownOnly`. */
@Component({
  selector: 'app-pick-table',
  imports: [IconComponent, LongTextComponent, MarkDirective, MoreRowsComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './pick-table.component.html',
  styleUrl: './pick-table.component.scss',
})
export class PickTableComponent {
  readonly columns = input.required<readonly Column[]>();
  readonly rows = input.required<readonly AnyRow[]>();
  /** The search term, highlighted in the rows. */
  readonly term = input('');
  readonly shownOnly = input(false);
  /** The text shown if the list has no rows. */
  readonly empty = input('There is nothing to choose from yet.');
  readonly picked = output<AnyRow>();
  protected readonly pages = pagesOf(this.rows);

  protected text = ({ show }: Column, row: AnyRow, index: number): unknown =>
    show === undefined ? index + 1 : typeof show === 'string' ? row[show] : show(row);

  /** Dates get a class that keeps them from breaking at their hyphens. */
  protected isDate = (text: unknown): boolean => /^\d{2}-[A-Z]{3}-\d{4}$/.test(String(text));

  protected pick(row: AnyRow, event: Event): void {
    // Ignores Enter while it is held down, as it may be the one with which the user left the search field.
    if (!this.shownOnly() && !(event as KeyboardEvent).repeat) this.picked.emit(row);
  }
}
