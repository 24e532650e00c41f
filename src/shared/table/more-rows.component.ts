import {
  ApplicationRef,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  linkedSignal,
  output,
  Signal,
  signal,
} from '@angular/core';

/** The number of rows that are added to a long list at a time. */
export const pageSize = 100;

/** The number of rows that are printed, however few are drawn on the screen. More would take minutes. */
const printedRows = 2000;
const isPrinted = signal(false);

/** How many rows of a long list to draw: as many as the user has scrolled to, or more while the browser prints. */
export const rowsToDraw = (reached: number, printed = () => printedRows): number =>
  isPrinted() ? Math.max(reached, printed()) : reached;

/** Placed below the rows. Emits `more` before the user has scrolled to the end. */
@Component({
  selector: 'app-more-rows',
  template: '',
  styles: ':host { display: block; height: 1600px; margin-top: -1600px; pointer-events: none; }',
  host: { '(window:beforeprint)': 'print()' },
})
export class MoreRowsComponent {
  readonly more = output();
  private readonly app = inject(ApplicationRef);

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    const observer = new IntersectionObserver(seen => {
      if (!seen.at(-1)?.isIntersecting) return;
      this.more.emit();
      // The observer reports only changes. If the new rows aren't high enough to push the end out of sight, it must be
      // asked anew.
      observer.unobserve(nativeElement);
      observer.observe(nativeElement);
    });
    observer.observe(nativeElement);
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }

  protected print(): void {
    isPrinted.set(true);
    // The browser prints right after this event, before the rows would otherwise be drawn.
    this.app.tick();
    // No listener of the component: the list may become short while the print dialog is open, and remove it.
    addEventListener('afterprint', () => isPrinted.set(false), { once: true });
  }
}

/**
 * Draws a long list one page at a time. It begins again at the first page when `another` changes, by default with every
 * new list. A list that is refreshed in place passes what identifies it, and so keeps the rows drawn. If the rows are
 * days or projects with a list each, `linesIn` counts these, because the print would be too long otherwise.
 */
export function pagesOf<T>(
  rows: Signal<readonly T[]>,
  another: Signal<unknown> = rows,
  size = pageSize,
  linesIn: (row: T) => number = () => 1,
) {
  const drawn = linkedSignal({ source: another, computation: () => size });
  const printed = computed(() => {
    let lines = 0;
    return rows().filter(row => (lines += linesIn(row)) <= printedRows).length;
  });
  const count = (): number => rowsToDraw(drawn(), printed);
  return {
    rows: () => (rows().length > count() ? rows().slice(0, count()) : rows()),
    hasMore: () => rows().length > drawn(),
    more: () => drawn.update(count => count + size),
  };
}
