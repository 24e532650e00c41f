import { inject, NgModule } from '@angular/core';
import { Router, RouterModule } from '@angular/router';
import { KotPage } from './kot.page';

/** A double tap on Back must not take the bill along with the panel over it. */
const doubleTap = 400;
let closed = 0;

/** Back closes what covers the bill before it leaves the counter; what lies over the whole page goes first. */
function closeTop(page: KotPage): boolean {
  if (inject(Router).currentNavigation()?.trigger !== 'popstate') return true;
  const overlays = document.querySelectorAll<HTMLIonModalElement & { presented: boolean }>('ion-modal, ion-alert');
  if ([...overlays].some(({ presented }) => presented)) return true;
  if (Date.now() - closed < doubleTap) return false;
  if (!page.closeTop()) return true;
  closed = Date.now();
  return false;
}

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: KotPage, canDeactivate: [closeTop] }])] })
export class KotPageModule {}
