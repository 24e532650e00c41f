import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MoreRowsComponent, pagesOf } from './more-rows.component';

@Component({
  imports: [MoreRowsComponent],
  template: `
    @for (row of pages.rows(); track row) {
      <p>{{ row }}</p>
    }
    @if (pages.hasMore()) {
      <app-more-rows (more)="pages.more()" />
    }
  `,
})
class LongListComponent {
  protected readonly pages = pagesOf(signal(Array.from({ length: 250 }, (_, i) => i)));
}

it('a long list is printed in full, though only its first rows are drawn', async () => {
  const list = TestBed.createComponent(LongListComponent);
  list.autoDetectChanges();
  const drawn = (): number => (list.nativeElement as HTMLElement).querySelectorAll('p').length;
  expect(drawn()).toBe(100);
  window.dispatchEvent(new Event('beforeprint'));
  expect(drawn()).toBe(250);
  window.dispatchEvent(new Event('afterprint'));
  await list.whenStable();
  expect(drawn()).toBe(100);
});
