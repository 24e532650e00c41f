import { IconComponent } from '../controls/icon.component';
import { Component, input, output, ViewEncapsulation } from '@angular/core';
import type { IconName } from '../controls/icons';

export interface StripEntry {
  code: string;
  /** The short word under the icon. */
  name: string;
  title: string;
  icon: IconName;
  /** Whether the entry's page is the one on screen. */
  current: boolean;
}

/** Navigation buttons with icons and words: a row at the bottom of a phone, a column at the right of a wide window. */
@Component({
  selector: 'app-page-strip',
  imports: [IconComponent],
  template: `
    @for (entry of entries(); track entry.code) {
      <button
        type="button"
        [title]="entry.title"
        [attr.aria-current]="entry.current ? 'page' : null"
        (click)="chosen.emit(entry.code)"
      >
        <ion-icon [name]="entry.icon" />
        {{ entry.name }}
      </button>
    }
  `,
  styleUrl: './page-strip.component.scss',
  // The styles also arrange the page around the strip.
  encapsulation: ViewEncapsulation.None,
  host: { role: 'navigation' },
})
export class PageStripComponent {
  readonly entries = input.required<StripEntry[]>();
  readonly chosen = output<string>();
}
