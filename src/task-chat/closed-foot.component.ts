import { Component, input } from '@angular/core';

/**
 * Replaces the message bar if the user can't write any more. Unsent text stays visible, so that the user can copy it.
 */
@Component({
  selector: 'app-closed-foot',
  template: `
    @if (closed()) {
      <p>This task is closed.</p>
    }
    @if (unsent().trim()) {
      <p class="unsent">{{ unsent() }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
      max-height: 30vh;
      padding: 18px var(--gutter);
      overflow-y: auto;
      color: var(--faint-txt-clr);
      text-align: center;
    }
    p {
      margin: 0;
    }
    .unsent {
      max-width: 848px;
      margin: 8px auto 0;
      padding: 10px 14px;
      border: 1px solid var(--line);
      border-radius: var(--radius);
      color: var(--head-txt-clr);
      text-align: start;
      white-space: pre-line;
      overflow-wrap: anywhere;
      user-select: text;
    }
  `,
})
export class ClosedFootComponent {
  readonly closed = input.required<boolean>();
  readonly unsent = input.required<string>();
}
