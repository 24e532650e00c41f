import { Directive, ElementRef, inject } from '@angular/core';

const rowSelector = 'tr[tabindex], button.row, [role="option"]';

/**
 * Keyboard control for a search field and its list: Down or Enter moves from the field to the first row, Up and Down
 * move from row to row. The rows handle Enter themselves.
 */
@Directive({ selector: '[appRowKeys]', host: { '(keydown)': 'move($event)' } })
export class RowKeysDirective {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  move(event: KeyboardEvent): void {
    const target = event.target as HTMLElement;
    const fromSearch = target.matches('input[type="search"]');
    const row = target.closest<HTMLElement>(rowSelector);
    // The user may still hold down the Enter with which they left the search field. It must not pick a row.
    if (row && event.key === 'Enter' && event.repeat) return event.preventDefault();
    if (!(fromSearch ? ['ArrowDown', 'Enter'] : ['ArrowDown', 'ArrowUp']).includes(event.key)) return;
    if (!fromSearch && target !== row) return;
    event.preventDefault();
    const rows = [...this.element.querySelectorAll<HTMLElement>(rowSelector)];
    const next = fromSearch ? rows[0] : rows[rows.indexOf(target) + (event.key === 'ArrowDown' ? 1 : -1)];
    if (!next) return;
    this.element.querySelector('.highlighted')?.classList.remove('highlighted');
    next.classList.add('highlighted');
    next.focus();
  }
}
