import { Component, input, output, ViewEncapsulation } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  businessOutline,
  calendarOutline,
  checkboxOutline,
  documentTextOutline,
  gridOutline,
  homeOutline,
  pieChartOutline,
  searchOutline,
} from 'ionicons/icons';

export interface StripEntry {
  code: string;
  /** The short word under the icon. */
  name: string;
  title: string;
  icon: string;
  /** The page that the entry leads to is the one on screen. */
  current: boolean;
}

/** A row of buttons, each an icon above its word, at the foot of a phone, a column at the right of a wide window. */
@Component({
  selector: 'app-page-strip',
  imports: [IonIcon],
  template: `
    @for (entry of entries(); track entry.code) {
      <button
        type="button"
        [title]="entry.title"
        [attr.aria-current]="entry.current ? 'page' : null"
        (click)="chosen.emit(entry.code)"
      >
        <ion-icon [name]="entry.icon" aria-hidden="true" />
        {{ entry.name }}
      </button>
    }
  `,
  styleUrl: './page-strip.component.scss',
  // The strip takes its place in the page around it.
  encapsulation: ViewEncapsulation.None,
  host: { role: 'navigation' },
})
export class PageStripComponent {
  readonly entries = input.required<StripEntry[]>();
  readonly chosen = output<string>();

  constructor() {
    addIcons({
      businessOutline,
      calendarOutline,
      checkboxOutline,
      documentTextOutline,
      gridOutline,
      homeOutline,
      pieChartOutline,
      searchOutline,
    });
  }
}
