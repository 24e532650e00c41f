import { inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { NavController } from '@ionic/angular/nav-controller';

/**
 * Returns the function that closes a page which others open as a modal. If it was opened by its address, it leads home.
 */
export function leaveModal(): (result?: unknown) => void {
  const overlay = inject(IonModalToken, { optional: true });
  const nav = inject(NavController);
  return result => void (overlay ? overlay.dismiss(result) : nav.navigateRoot('/new-task-in'));
}
