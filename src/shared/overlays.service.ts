import { inject, Injectable } from '@angular/core';
import { ModalController, PopoverController } from '@ionic/angular';
import { modals } from '../pages';
import { UserService } from '../session/user/user.service';

export type ModalName = keyof typeof modals;

/** Opens the pages and panels that others lend, and hands back what they close with; nothing when the user cancels. */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly modals = inject(ModalController);
  private readonly popovers = inject(PopoverController);
  private readonly user = inject(UserService);

  async modal<T>(name: ModalName, componentProps: object = {}, cssClass = 'custom-modal'): Promise<T | undefined> {
    const modal = await this.modals.create({ component: await modals[name](), componentProps, cssClass });
    await modal.present();
    return (await modal.onDidDismiss<T>()).data;
  }

  /** Opens the popover's panel of that name, beside the control that was tapped where an event is given. */
  async panel<T>(calledfor: string, event?: Event, componentProps: object = {}, cssClass = ''): Promise<T | undefined> {
    this.user.calledfor = calledfor;
    const popover = await this.popovers.create({ component: await modals.popover(), componentProps, event, cssClass });
    await popover.present();
    return (await popover.onDidDismiss<T>()).data;
  }
}
