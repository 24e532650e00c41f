import { inject, Injectable } from '@angular/core';
import { ChildrenOutletContexts, Navigation, NavigationCancel, NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Leaving, openDialogs } from './leaving';

export type Direction = 'forward' | 'back' | 'root';

interface View {
  url: string;
  ref: { instance: Leaving };
}
/** The kit keeps these to itself, and tells nobody which pages wait below the shown one. */
interface Outlet {
  stackCtrl: { views: View[] };
}
interface Directions {
  direction: Direction | 'auto';
  guessDirection: Direction;
  /** By which the kit tells the browser's way back from its way forward. */
  lastNavId: number;
}

/** Which pages stay when another one opens: as the kit's outlet does it. */
export function staying<Page extends { url: string }>(pages: Page[], target: string, direction: Direction): Page[] {
  const place = pages.findIndex(({ url }) => url === target);
  if (place >= 0) return direction === 'root' ? [pages[place]] : pages.slice(0, place + 1);
  return direction === 'forward' ? pages : [];
}

/** The open pages: the shown one is the last, and the others wait below it. */
@Injectable({ providedIn: 'root' })
export class PageStack {
  private readonly contexts = inject(ChildrenOutletContexts);
  private readonly nav = inject(NavController);
  private readonly router = inject(Router);

  /** A way back that was refused must not make the next one look like a way forward, which ends no page. */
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

  /** Whether something would be lost if the app started anew now. */
  get holdsUnsaved(): boolean {
    return [...this.pages.map(page => page.mayBeLeft?.() ?? true), ...openDialogs()].some(may => may !== true);
  }

  /** The pages that a navigation would end. */
  ending({ finalUrl, extractedUrl, extras }: Navigation): Leaving[] {
    const [target] = this.router.serializeUrl(finalUrl ?? extractedUrl).split(/[?#]/);
    const { direction, guessDirection } = this.nav as unknown as Directions;
    // On the browser's own ways the kit drops the shown page, also where it takes one for a way forward.
    const open = extras.replaceUrl ? this.views.slice(0, -1) : this.views;
    const stay = staying(open, target, direction === 'auto' ? guessDirection : direction);
    return this.views.filter(view => !stay.includes(view)).map(({ ref }) => ref.instance);
  }
}
