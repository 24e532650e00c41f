import { Component, inject, signal } from '@angular/core';
import { NavigationCancel, NavigationError, RouteConfigLoadEnd, RouteConfigLoadStart, Router } from '@angular/router';

/** A moving line under the bar while the files of the next page are on their way. */
@Component({
  selector: 'app-page-line',
  template: `
    @if (top(); as top) {
      <div role="progressbar" aria-label="Loading" [style.top.px]="top"></div>
    }
  `,
  styles: `
    div {
      position: fixed;
      z-index: 10;
      inset-inline: 0;
      height: 3px;
      background: linear-gradient(90deg, transparent, var(--prim-clr), transparent) 0 / 50% no-repeat;
      /* Most pages are there before anybody would see it. */
      animation: run 1.2s linear 300ms infinite backwards;
    }
    @keyframes run {
      from {
        background-position-x: -100%;
      }
      to {
        background-position-x: 200%;
      }
    }
  `,
})
export class PageLineComponent {
  /** Where the bar of the page on screen ends; nothing while no page loads. */
  protected readonly top = signal<number | undefined>(undefined);

  constructor() {
    inject(Router).events.subscribe(event => {
      if (event instanceof RouteConfigLoadStart) this.top.set(barEnd());
      const isOver = [RouteConfigLoadEnd, NavigationCancel, NavigationError].some(kind => event instanceof kind);
      if (isOver) this.top.set(undefined);
    });
  }
}

function barEnd(): number | undefined {
  const bars = [...document.querySelectorAll('ion-toolbar')];
  return bars.find(bar => bar.checkVisibility?.() ?? true)?.getBoundingClientRect().bottom;
}
