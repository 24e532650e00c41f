import { Component, DestroyRef, ElementRef, inject, linkedSignal, output, Signal } from '@angular/core';

/** How many rows of a list are drawn at a time. */
export const pageSize = 100;

/** Stands below the rows drawn so far and asks for more before the user has scrolled to the end. */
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
      // Only a change is told: after low rows the end is still in sight, and is looked at anew.
      observer.unobserve(nativeElement);
      observer.observe(nativeElement);
    });
    observer.observe(nativeElement);
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }
}

/**
 * A long list, drawn a page at a time. Another list starts again at its first page; one that is refreshed where it
 * stands names what makes it another.
 */
export function pagesOf<T>(rows: Signal<readonly T[]>, another: Signal<unknown> = rows, size = pageSize) {
  const drawn = linkedSignal({ source: another, computation: () => size });
  return {
    rows: () => (rows().length > drawn() ? rows().slice(0, drawn()) : rows()),
    hasMore: () => rows().length > drawn(),
    more: () => drawn.update(count => count + size),
  };
}
