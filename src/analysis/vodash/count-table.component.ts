import { IconComponent } from '../../shared/controls/icon.component';
import { Component, input, output } from '@angular/core';

export interface CountLine {
  name: string;
  count: number | string;
}

/** A table of names with their counts, and the total below. A chevron marks the lines that open a list. */
@Component({
  selector: 'app-count-table',
  imports: [IconComponent],
  template: `
    <div class="line head">
      <span>Sno</span>
      <span class="name"><ng-content /></span>
      <span>{{ heading() }}</span>
    </div>
    <div class="lines">
      @for (line of lines(); track $index) {
        <button
          class="line"
          type="button"
          [title]="hint()"
          [class.chosen]="line.name === chosen()"
          [attr.aria-pressed]="opens() ? null : line.name === chosen()"
          (click)="picked.emit($index)"
        >
          <span class="faint">{{ $index + 1 }}</span>
          <span class="name">{{ line.name }}</span>
          <strong class="number">{{ line.count }}</strong>
          @if (opens()) {
            <ion-icon name="chevron-forward-outline" />
          }
        </button>
      }
    </div>
    <button class="line foot" type="button" title="Click here to View Party Detail" (click)="all.emit()">
      <strong class="name">Total</strong>
      <strong class="number">{{ total() }}</strong>
      <ion-icon name="chevron-forward-outline" />
    </button>
  `,
  styleUrl: './count-table.component.scss',
  host: { class: 'card' },
})
export class CountTableComponent {
  readonly heading = input.required<string>();
  readonly lines = input.required<CountLine[]>();
  readonly total = input.required<number>();
  readonly chosen = input('');
  readonly hint = input('');
  /** Whether a tap on a line opens its entries. Otherwise, it only chooses the user whose days are shown. */
  readonly opens = input(false);
  readonly picked = output<number>();
  readonly all = output();
}
