import { Component, input } from '@angular/core';
import { IconComponent } from '../controls/icon.component';
import type { IconName } from '../controls/icons';

/** What a column's head does to the rows of a table: it sorts or filters them. */
export interface CardTool {
  label: string;
  icon: IconName;
  /** The rows are in its order, or only those that it leaves. */
  inForce: boolean;
  use: () => void;
}

/** Where cards stand in a table's place, the buttons of its head stand above them. */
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
