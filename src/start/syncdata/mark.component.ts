import { Component, input } from '@angular/core';

export type Mark = 'loading' | 'done' | 'warning' | 'Exists' | '';

/** Shows the state of a download or an upload. A queue may show hundreds of marks at once, so they are plain SVGs. */
@Component({
  selector: 'app-mark',
  template: `
    @switch (mark()) {
      @case ('loading') {
        <img src="assets/imgs/loading.svg" width="25" height="25" alt="Loading" />
      }
      @case ('done') {
        <svg class="done" viewBox="0 0 24 24" role="img" aria-label="Done">
          <path d="m22 6-11 12-4-4.5M7 18l-5-4.5M17 6l-6.5 7" />
        </svg>
      }
      @case ('warning') {
        <svg class="warning" viewBox="0 0 24 24" role="img" aria-label="Failed">
          <path d="M12 4 2.5 20h19zM12 10v5M12 17.5v.1" />
        </svg>
      }
      @default {
        {{ mark() }}
      }
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      min-height: 25px;
      font-size: 13px;
    }
    svg {
      width: 22px;
      fill: none;
      stroke: currentColor;
      stroke-width: 1.6;
      stroke-linecap: round;
      stroke-linejoin: round;
    }
    .done {
      color: var(--app-green);
    }
    .warning {
      color: var(--danger);
    }
  `,
})
export class MarkComponent {
  readonly mark = input<Mark>('');
}
