import { Component, input } from '@angular/core';
import { IconComponent } from '../controls/icon.component';
import type { IconName } from '../controls/icons';

/** A button in a column's head that sorts or filters the rows. */
export interface CardTool {
  label: string;
  icon: IconName;
  /** Whether the rows are currently sorted or filtered by it. */
  inForce: boolean;
  use: () => void;
}

/** The buttons of a table's head, shown above the cards that replace the table on narrow screens. */
@Component({
  selector: 'app-card-tools',
  imports: [IconComponent],
  template: `
    @for (tool of tools(); track tool.label) {
      <button
        class="chip"
        type="button"
        [class.in-force]="tool.inForce"
        [attr.aria-pressed]="tool.inForce"
        (click)="tool.use()"
      >
        {{ tool.label }} <ion-icon [name]="tool.icon" />
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 6px;
      padding: 12px var(--gutter) 0;
    }
    .chip {
      padding-inline: 10px;
      color: var(--normal-txt-clr);
      font-size: 13px;
    }
    .in-force {
      border-color: var(--sec-clr);
      color: var(--sec-clr);
    }
  `,
})
export class CardToolsComponent {
  readonly tools = input.required<CardTool[]>();
}
