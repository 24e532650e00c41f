import { inject, Injectable, Type } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { modals } from '../../pages';
import { UserService } from '../../session/user/user.service';

export type ModalName = keyof typeof modals;
type Overlay = HTMLIonModalElement | HTMLIonPopoverElement;

/** Opens the pages and panels that others lend, and hands back what they close with; nothing when the user cancels. */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly modals = inject(ModalController);
  private readonly popovers = inject(PopoverController);
  private readonly user = inject(UserService);
  private opening = '';

  async modal<T>(name: ModalName, componentProps: object = {}, cssClass = 'custom-modal'): Promise<T | undefined> {
    const restoreFailures = this.user.setFailuresAside();
    try {
      return await this.show<T>(name, modals[name], component =>
        this.modals.create({ component, componentProps, cssClass }),
      );
    } finally {
      restoreFailures();
    }
  }

  /** Opens the popover's panel of that name, beside the control that was tapped where an event is given. */
  async panel<T>(calledfor: string, event?: Event, componentProps: object = {}, cssClass = ''): Promise<T | undefined> {
    this.user.calledfor = calledfor;
    return this.show<T>(calledfor, modals.popover, component =>
      this.popovers.create({ component, componentProps, event, cssClass }),
    );
  }

  /** A second tap, while what it asks for is still on its way, counts as cancelled. So does one whose files don't come. */
  private async show<T>(
    name: string,
    files: () => Promise<Type<unknown>>,
    create: (component: Type<unknown>) => Promise<Overlay>,
  ): Promise<T | undefined> {
    if (this.opening === name) return undefined;
    this.opening = name;
    let overlay: Overlay;
    try {
      const component = await files().catch(() => undefined);
      if (!component) {
        this.user.showtoast('The answer did not arrive.');
        return undefined;
      }
      overlay = await create(component);
      await overlay.present();
      nameByTitle(overlay);
    } finally {
      this.opening = '';
    }
    return (await overlay.onDidDismiss<T>()).data;
  }
}

/** A screen reader says a dialog's visible title when it opens. */
function nameByTitle(overlay: Overlay): void {
  const title = overlay.querySelector('h1, h2, ion-title')?.textContent.trim();
  const dialog = overlay.shadowRoot?.querySelector('[role="dialog"]') ?? overlay;
  dialog.setAttribute('role', 'dialog');
  if (title) dialog.setAttribute('aria-label', title);
}
