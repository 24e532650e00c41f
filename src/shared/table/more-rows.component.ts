import { Component, DestroyRef, ElementRef, inject, linkedSignal, output, Signal } from '@angular/core';

/** The number of rows that are added to a long list at a time. */
export const pageSize = 100;

/** Placed below the rows. Emits `more` before the user has scrolled to the end. */
@Component({
  selector: 'app-more-rows',
  template: '',
  styles: ':host { display: block; height: 1600px; margin-top: -1600px; pointer-events: none; }',
})
export class MoreRowsComponent {
  readonly more = output();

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
}

/**
 * Draws a long list one page at a time. It begins again at the first page when `another` changes, by default with every
 * new list. A list that is refreshed in place passes what identifies it, and so keeps the rows drawn.
 */
export function pagesOf<T>(rows: Signal<readonly T[]>, another: Signal<unknown> = rows, size = pageSize) {
  const drawn = linkedSignal({ source: another, computation: () => size });
  return {
    rows: () => (rows().length > drawn() ? rows().slice(0, drawn()) : rows()),
    hasMore: () => rows().length > drawn(),
    more: () => drawn.update(count => count + size),
  };
}
