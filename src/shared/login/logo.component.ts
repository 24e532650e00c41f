import { Component } from '@angular/core';

/** The app's logo, in the colour of the edition. */
@Component({
  selector: 'app-logo',
  template: `
    <svg viewBox="0 0 60 60" aria-hidden="true">
      <rect width="60" height="60" rx="14" />
      <path d="M16 30.5l8 8M23 30.5l8 8L44.5 22M27.5 31.5L37 22" />
    </svg>
  `,
  styles: `
    :host {
      flex: none;
      width: 36px;
      height: 36px;
    }
    rect {
      fill: var(--prim-clr);
    }
    path {
      fill: none;
      stroke: #fff;
      stroke-width: 2.4;
      stroke-linecap: round;
      stroke-linejoin: round;
    }
  `,
})
export class LogoComponent {}
