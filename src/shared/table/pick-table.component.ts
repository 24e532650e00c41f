import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { AnyRow } from '../../session/rows';
import { IconComponent } from '../controls/icon.component';
import { LongTextComponent } from './long-text.component';
import { MarkDirective } from './mark.directive';
import { MoreRowsComponent, pagesOf } from './more-rows.component';
import { Column } from './column';

/** A table whose rows a tap or Enter picks, unless they are only shown. */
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
  /** The searched text, marked in the rows. */
  readonly term = input('');
  readonly shownOnly = input(false);
  /** What to do about a list without rows. */
  readonly empty = input('There is nothing to choose from yet.');
  readonly picked = output<AnyRow>();
  protected readonly pages = pagesOf(this.rows);

  protected text = ({ show }: Column, row: AnyRow, index: number): unknown =>
    show === undefined ? index + 1 : typeof show === 'string' ? row[show] : show(row);

  /** Its hyphens would let it break. */
  protected isDate = (text: unknown): boolean => /^\d{2}-[A-Z]{3}-\d{4}$/.test(String(text));

  protected pick(row: AnyRow, event: Event): void {
    // The key that led here from the search field may still be down.
    if (!this.shownOnly() && !(event as KeyboardEvent).repeat) this.picked.emit(row);
  }
}
