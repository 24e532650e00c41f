import { Component, input, output } from '@angular/core';
import { CountCell, TaskCountRow } from '../task-counts';

/** Counts side by side, each number above its name. Those with a `code` are buttons that open their tasks. */
@Component({
  selector: 'app-counts',
  template: `
    @for (cell of cells(); track cell.count) {
      @if (cell.code) {
        <button type="button" (click)="opened.emit(cell)">
          <strong [class.zero]="!+(row()[cell.count] ?? 0)">{{ row()[cell.count] }}</strong> {{ cell.heading }}
        </button>
      } @else {
        <span>
          <strong>{{ row()[cell.count] }}</strong> {{ cell.heading }}
        </span>
      }
    }
  `,
  styleUrl: './counts.component.scss',
})
export class CountsComponent {
  readonly row = input.required<TaskCountRow>();
  readonly cells = input.required<CountCell[]>();
  readonly opened = output<CountCell>();
}
