import { Component, input, linkedSignal } from '@angular/core';
import { MarkDirective } from './mark.directive';

/** Shows the first lines of a long text, and all of it after a tap. For rows that don't react to taps themselves. */
@Component({
  selector: 'app-long-text',
  imports: [MarkDirective],
  template: `
    @if (opened()) {
      <span [appMark]="text()" [term]="term()"></span>
    } @else {
      <button type="button" title="Show all" (click)="opened.set(true)">
        <span class="brief" [appMark]="text()" [term]="term()"></span>
      </button>
    }
  `,
  styles: `
    :host {
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
    button {
      display: block;
      padding: 0;
      text-align: start;
    }
  `,
})
export class LongTextComponent {
  readonly text = input<string | null>();
  readonly term = input('');
  protected readonly opened = linkedSignal({
    source: this.text,
    computation: text => !text || (text.length <= 100 && text.trim().split('\n').length <= 3),
  });
}
