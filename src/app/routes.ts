import { inject } from '@angular/core';
import { CanActivateFn, NavigationStart, Route, Router, Routes } from '@angular/router';
import { pages } from '../pages';
import { UserService } from '../session/user/user.service';
import { LoginPageModule } from '../start/login/login.module';
import { closeOverlay } from './close-overlay.guard';
import { passLogin } from './login.guard';
import { restoreLogin, severalEditions } from './restore-login.guard';

/** Pages that links in messages open, without a login. */
const open = /^(urlchat|fdk)/;

/**
 * Most lists get their rows in memory from the page before. Without them, for example after a reload, the route leads
 * to the analysis. The WhatsApp log loads its own rows.
 */
const hasRows: CanActivateFn = (_, __, router = inject(Router), user = inject(UserService)) => {
  const { partytype = user.partytype } = (router.getCurrentNavigation()?.extras.state ?? {}) as { partytype?: string };
  const areThere = partytype === 'VPDASH' ? Array.isArray(user.partydata) : router.navigated;
  return partytype === 'WHATSAPP_INFO' || areThere || router.parseUrl('/vodash');
};

function guards(path: string): Route['canActivate'] {
  if (path.startsWith('login')) return [passLogin];
  if (open.test(path)) return [];
  if (path === 'partylist') return [restoreLogin, hasRows];
  return [path === 'app-opt' ? severalEditions : restoreLogin];
}

/** False in a production build, which therefore leaves out the gallery. */
declare const ngDevMode: unknown;

const gallery: Routes = ngDevMode
  ? [
      {
        path: 'gallery',
        loadComponent: () => import('./gallery/gallery.page').then(m => m.GalleryPage),
        canActivate: [restoreLogin],
        canDeactivate: [closeOverlay],
      },
    ]
  : [];

export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'login' },
  ...Object.entries(pages).map(([path, loadChildren]) => ({
    path,
    // The login page is part of the app's first download, so that it opens without another one.
    loadChildren: path.startsWith('login') ? () => LoginPageModule : loadChildren,
    canActivate: guards(path),
    canDeactivate: [closeOverlay],
  })),
  ...gallery,
  // A mistyped URL, or one of a page that doesn't exist any more.
  { path: '**', redirectTo: 'login' },
];

/**
 * Puts the route of the requested page first. The router tries one route after the other and throws an error for each
 * that doesn't match, which takes long on a slow phone.
 */
export function preferWanted(router: Router): void {
  router.events.subscribe(event => {
    if (!(event instanceof NavigationStart)) return;
    const [, name] = /^\/([^/?#]*)/.exec(event.url) ?? [];
    const at = router.config.findIndex(({ path }) => path === name);
    if (at > 0) router.config.unshift(...router.config.splice(at, 1));
  });
}
