import { inject, Injectable, Type } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { firstValueFrom, from, timeout } from 'rxjs';
import { modals } from '../../pages';
import { staysHere } from '../../platform/windows';
import { UserService } from '../../session/user/user.service';
import { missFiles } from '../request/missed-files';
import { isOpening } from './opening';

export type ModalName = keyof typeof modals;
type Overlay = HTMLIonModalElement | HTMLIonPopoverElement;

/** How long to wait for a page's files, in milliseconds. Until then nothing else opens. */
const patience = 15_000;

/**
 * Opens pages as modals, and panels of the popover. Returns what they close with, or undefined when the user cancels.
 * They read their data from the user's shared fields. Callers pass these as `shared`: they are written right before the
 * overlay opens, so that no other one can change them in between.
 */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly modals = inject(ModalController);
  private readonly popovers = inject(PopoverController);
  private readonly user = inject(UserService);
  private opening?: Promise<unknown>;

  modal<T>(
    name: ModalName,
    componentProps: object = {},
    cssClass = 'custom-modal',
    shared: Partial<UserService> = {},
  ): Promise<T | undefined> {
    const { type, pageLabel = type } = componentProps as { type?: string; pageLabel?: string };
    const htmlAttributes = { 'data-shows': [name, pageLabel].join(' ') };
    // On a slow connection, several taps may each ask for the same list. It must not open over itself.
    if (topModal()?.dataset['shows'] === htmlAttributes['data-shows']) return Promise.resolve(undefined);
    return this.show<T>(modals[name], shared, component =>
      this.modals.create({ component, componentProps, cssClass, htmlAttributes }),
    );
  }

  /** Opens the panel `calledfor` of the popover, beside the tapped control if an event is given. */
  panel<T>(
    calledfor: string,
    event?: Event,
    componentProps: object = {},
    cssClass = '',
    shared: Partial<UserService> = {},
  ): Promise<T | undefined> {
    return this.show<T>(modals.popover, { ...shared, calledfor }, component =>
      this.popovers.create({ component, componentProps, event, cssClass }),
    );
  }

  /** For overlays that the app opens by itself, without a tap: waits until one that is still opening has opened. */
  async inTurn<T>(open: () => Promise<T>): Promise<T> {
    while (this.opening) await this.opening.catch(() => undefined);
    return open();
  }

  /** Closes all dialogs before the app goes to another page, which would otherwise open behind them. */
  async closeAll(): Promise<void> {
    let top = await this.modals.getTop();
    while (top && (await top.dismiss())) top = await this.modals.getTop();
  }

  /** Returns undefined, as after Cancel, while another overlay is still opening, or if the files can't be loaded. */
  private async show<T>(
    files: () => Promise<Type<unknown>>,
    shared: Partial<UserService>,
    create: (component: Type<unknown>) => Promise<Overlay>,
  ): Promise<T | undefined> {
    if (this.opening) return undefined;
    const restoreFailures = files === modals.popover ? undefined : this.user.setFailuresAside();
    try {
      this.opening = this.present(files, shared, create);
      isOpening.set(true);
      const overlay = (await this.opening.finally(() => this.opened())) as Overlay | undefined;
      return (await overlay?.onDidDismiss<T>())?.data;
    } finally {
      restoreFailures?.();
    }
  }

  private opened(): void {
    this.opening = undefined;
    isOpening.set(false);
  }

  private async present(
    files: () => Promise<Type<unknown>>,
    shared: Partial<UserService>,
    create: (component: Type<unknown>) => Promise<Overlay>,
  ): Promise<Overlay | undefined> {
    const isHere = staysHere();
    let failure: unknown;
    const arrived = firstValueFrom(from(files()).pipe(timeout(patience)));
    const component = await arrived.catch((reason: unknown) => void (failure = reason));
    // The user may have left the page while the files were loading: the overlay must not open over the next page. Only
    // the offer of a newer version concerns every page.
    if (!isHere() && shared.calledfor !== 'UPDATE') return undefined;
    if (!component) {
      this.user.showtoast('The answer did not arrive. Please try again.');
      void missFiles(this.user, files, failure);
      return undefined;
    }
    Object.assign(this.user, shared);
    const overlay = await create(component);
    await overlay.present();
    nameByTitle(overlay);
    return overlay;
  }
}

/** The topmost modal that isn't closing: Ionic resets `presented` as soon as a modal begins to close. */
const topModal = (): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLIonModalElement & { presented: boolean }>('ion-modal')].findLast(
    ({ presented }) => presented,
  );

/** Labels a dialog with its visible title, which screen readers then announce when it opens. */
function nameByTitle(overlay: Overlay): void {
  const title = overlay.querySelector('h1, h2, ion-title')?.textContent.trim();
  const dialog = overlay.shadowRoot?.querySelector('[role="dialog"]') ?? overlay;
  dialog.setAttribute('role', 'dialog');
  if (title) dialog.setAttribute('aria-label', title);
}
