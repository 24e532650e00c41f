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

it('of a list of days, as many are printed as have 2,000 visits', () => {
  const days = signal(Array.from({ length: 900 }, () => ({ visits: 8 })));
  const pages = pagesOf(days, days, 20, ({ visits }) => visits);
  TestBed.createComponent(MoreRowsComponent);
  expect(pages.rows()).toHaveLength(20);
  window.dispatchEvent(new Event('beforeprint'));
  expect(pages.rows()).toHaveLength(250);
  window.dispatchEvent(new Event('afterprint'));
});
