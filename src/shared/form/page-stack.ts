import { inject, Injectable } from '@angular/core';
import { ChildrenOutletContexts, Navigation, NavigationCancel, NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Leaving, openDialogs } from './leaving';

export type Direction = 'forward' | 'back' | 'root';

interface View {
  url: string;
  ref: { instance: Leaving };
}
/** Private parts of Ionic, which has no public way to tell which pages are open below the shown one. */
interface Outlet {
  stackCtrl: { views: View[] };
}
interface Directions {
  direction: Direction | 'auto';
  guessDirection: Direction;
  /** Ionic compares this with the id of a navigation to tell the browser's Back from its Forward. */
  lastNavId: number;
}

/** The pages that stay open when the user navigates to `target`, by the rules of Ionic's outlet. */
export function staying<Page extends { url: string }>(pages: Page[], target: string, direction: Direction): Page[] {
  const place = pages.findIndex(({ url }) => url === target);
  if (place >= 0) return direction === 'root' ? [pages[place]] : pages.slice(0, place + 1);
  return direction === 'forward' ? pages : [];
}

/** The open pages. The last one is shown, the others are below it. */
@Injectable({ providedIn: 'root' })
export class PageStack {
  private readonly contexts = inject(ChildrenOutletContexts);
  private readonly nav = inject(NavController);
  private readonly router = inject(Router);

  /** Restores `lastNavId` after a cancelled Back: else Ionic takes the next one for a Forward, which closes no page. */
  constructor() {
    const nav = this.nav as unknown as Directions;
    let { lastNavId } = nav;
    this.router.events.subscribe(event => {
      if (event instanceof NavigationEnd) lastNavId = nav.lastNavId;
      else if (event instanceof NavigationCancel) nav.lastNavId = lastNavId;
    });
  }

  private get views(): View[] {
    return (this.contexts.getContext('primary')?.outlet as unknown as Outlet | undefined)?.stackCtrl.views ?? [];
  }

  get urls(): string[] {
    return this.views.map(({ url }) => url);
  }

  get pages(): Leaving[] {
    return this.views.map(({ ref }) => ref.instance);
  }

  /** Whether unsaved input would be lost if the app restarted now. */
  get holdsUnsaved(): boolean {
    return [...this.pages.map(page => page.mayBeLeft?.() ?? true), ...openDialogs()].some(may => may !== true);
  }

  /** The pages that a navigation would close. */
  ending({ finalUrl, extractedUrl, extras }: Navigation): Leaving[] {
    const [target] = this.router.serializeUrl(finalUrl ?? extractedUrl).split(/[?#]/);
    const { direction, guessDirection } = this.nav as unknown as Directions;
    // On the browser's Back and Forward, Ionic always drops the shown page, even if it takes a Back for a Forward.
    const open = extras.replaceUrl ? this.views.slice(0, -1) : this.views;
    const stay = staying(open, target, direction === 'auto' ? guessDirection : direction);
    return this.views.filter(view => !stay.includes(view)).map(({ ref }) => ref.instance);
  }
}
