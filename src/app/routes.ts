import { Routes } from '@angular/router';
import { pages } from '../pages';
import { closeOverlay } from './close-overlay.guard';
import { restoreLogin } from './restore-login.guard';
import { ShareLinkGuard } from './share-link.guard';

/** Pages that outside links open, without a login. */
const open = /^(urlchat|fdk)/;

const guards = (path: string) => (path.startsWith('login') ? [ShareLinkGuard] : open.test(path) ? [] : [restoreLogin]);

/** False in a production build, which so leaves out what only developers see. */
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
    loadChildren,
    canActivate: guards(path),
    canDeactivate: [closeOverlay],
  })),
  ...gallery,
];
