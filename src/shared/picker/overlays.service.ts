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

/** So long, in milliseconds, files may be on their way: until then nothing else opens. */
const patience = 15_000;

/**
 * Opens the pages and panels that others lend, and hands back what they close with; nothing when the user cancels. They
 * read what they show from the user's shared fields: those come as `shared`, and are written once nothing else can come
 * in between.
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
    // On a slow line each tap on a field may ask for its list, which must not open over itself.
    if (topModal()?.dataset['shows'] === htmlAttributes['data-shows']) return Promise.resolve(undefined);
    return this.show<T>(modals[name], shared, component =>
      this.modals.create({ component, componentProps, cssClass, htmlAttributes }),
    );
  }

  /** Opens the popover's panel of that name, beside the control that was tapped where an event is given. */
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

  /** For what the app opens by itself, and no tap: it waits until what is on its way has opened. */
  async inTurn<T>(open: () => Promise<T>): Promise<T> {
    while (this.opening) await this.opening.catch(() => undefined);
    return open();
  }

  /** For who leads on to another page: it would open behind the dialogs of this one. */
  async closeAll(): Promise<void> {
    let top = await this.modals.getTop();
    while (top && (await top.dismiss())) top = await this.modals.getTop();
  }

  /** A tap, while what an earlier one asks for is still on its way, counts as cancelled. So does one whose files don't come. */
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
    // Who has gone Back meanwhile must not find it open over the next page. A newer version concerns every page.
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

/** The kit clears `presented` as soon as a dialog begins to leave. */
const topModal = (): HTMLElement | undefined =>
  [...document.querySelectorAll<HTMLIonModalElement & { presented: boolean }>('ion-modal')].findLast(
    ({ presented }) => presented,
  );

/** A screen reader says a dialog's visible title when it opens. */
function nameByTitle(overlay: Overlay): void {
  const title = overlay.querySelector('h1, h2, ion-title')?.textContent.trim();
  const dialog = overlay.shadowRoot?.querySelector('[role="dialog"]') ?? overlay;
  dialog.setAttribute('role', 'dialog');
  if (title) dialog.setAttribute('aria-label', title);
}
