import { Component, computed, inject, signal } from '@angular/core';
import { NavigationCancel, NavigationError, RouteConfigLoadEnd, RouteConfigLoadStart, Router } from '@angular/router';
import { isOpening } from '../shared/picker/opening';

/** A moving line under the bar while the next page or dialog is loading. */
@Component({
  selector: 'app-page-line',
  template: `
    @if (bar(); as bar) {
      <div
        role="progressbar"
        aria-label="Loading"
        [style.top.px]="bar.bottom"
        [style.left.px]="bar.left"
        [style.width.px]="bar.width"
      ></div>
    }
  `,
  styles: `
    div {
      position: fixed;
      /* Above Ionic's dialogs, which are numbered from 20000 upwards. */
      z-index: 30000;
      height: 3px;
      background: linear-gradient(90deg, transparent, var(--prim-clr), transparent) 0 / 50% no-repeat;
      /* Appears with a delay, since most pages load faster than that. */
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
  private readonly isLoading = signal(false);
  protected readonly bar = computed(() => (this.isLoading() || isOpening() ? shownBar() : undefined));

  constructor() {
    inject(Router).events.subscribe(event => {
      if (event instanceof RouteConfigLoadStart) this.isLoading.set(true);
      const isOver = [RouteConfigLoadEnd, NavigationCancel, NavigationError].some(kind => event instanceof kind);
      if (isOver) this.isLoading.set(false);
    });
  }
}

/** The bar of the page or dialog on top, which comes last in the document. */
const shownBar = (): DOMRect | undefined =>
  [...document.querySelectorAll('ion-header ion-toolbar')]
    .map(bar => bar.getBoundingClientRect())
    .filter(({ width }) => width)
    .at(-1);
