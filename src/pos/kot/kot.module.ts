import { inject, NgModule } from '@angular/core';
import { Router, RouterModule } from '@angular/router';
import { KotPage } from './kot.page';

/** Back closes what covers the bill before it leaves the counter; what lies over the whole page goes first. */
function closeTop(page: KotPage): boolean {
  if (inject(Router).currentNavigation()?.trigger !== 'popstate') return true;
  const overlays = document.querySelectorAll<HTMLIonModalElement & { presented: boolean }>('ion-modal, ion-alert');
  return [...overlays].some(({ presented }) => presented) || !page.closeTop();
}

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: KotPage, canDeactivate: [closeTop] }])] })
export class KotPageModule {}
