import { Routes } from '@angular/router';
import { pages } from '../pages';
import { ShareLinkGuard } from './share-link.guard';

export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'login' },
  ...Object.entries(pages).map(([path, loadChildren]) => ({
    path,
    loadChildren,
    canActivate: path.startsWith('login') ? [ShareLinkGuard] : [],
  })),
];
