import { DestroyRef, inject } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { onAct } from '../../platform/acts';
import { staysHere } from '../../platform/windows';
import { confirmed } from './question';
import { UserState } from './state';

export const bottomBar: Record<string, string> = {
  dashboard: '/dashboard',
  followup: '/followup',
  ANALYSIS: '/vodash',
  vstrep: '/vstconsole',
};

/** Failed requests of a page or dialog. `loads` request missing data again, `action` repeats the user's last action. */
export interface Failures {
  loads: Set<() => unknown>;
  action?: () => unknown;
}

const none = (): Failures => ({ loads: new Set() });

interface Message {
  text: string;
  toast?: HTMLIonToastElement;
}

/** How long a toast with a long text stays, in milliseconds. */
const long = 8000;

/** Whether a tap hits the toast. The event's target can't tell, because toasts let taps through to the page below. */
function isOver(toast: HTMLIonToastElement, { clientX: x, clientY: y }: MouseEvent): boolean {
  const frame = toast.shadowRoot?.querySelector('.toast-wrapper')?.getBoundingClientRect();
  return !!frame && x > frame.left && x < frame.right && y > frame.top && y < frame.bottom;
}

/** What the app tells the user: toasts, overlays, alerts and the network banner. */
export class UserFeedback extends UserState {
  readonly toastCtrl = inject(ToastController);
  readonly loadingCtrl = inject(LoadingController);
  readonly alertCtrl = inject(AlertController);
  readonly navCtrl = inject(NavController);
  private bannerTime?: ReturnType<typeof setTimeout>;
  /** Requests that failed and concern the whole app, such as a reload. A Retry on any page repeats them. */
  readonly missing = new Set<() => unknown>();
  /** The failures of each page, by its address: a page keeps them while another one is open above it. */
  private pages = new Map<string, Failures>();
  private dialogs: Failures[] = [];
  /** The number of save requests that are running. */
  private saving = 0;
  /** Whether the user did something else during the last save: the page may show other data, so it gets no Retry. */
  private hasGoneOn = false;
  private pressed?: Element;
  /** The toast that is shown, and those that wait for their turn. */
  private readonly messages = new Set<Message>();
  private readonly refusals = new Set<string>();
  private lastMessage: Promise<unknown> = Promise.resolve();
  /** The page of the bottom bar that is being opened. */
  private leadingTo = '';

  constructor() {
    super();
    // The user's answers to questions in alerts are part of the save, so they don't count as doing something else.
    const stop = onAct(pressed => this.goOn(pressed), 'app-network-banner, ion-alert');
    inject(DestroyRef).onDestroy(stop);
  }

  showtoast(message: string): void {
    this.toast(message, 2000);
  }

  errtoast(message: string, success: boolean | number): void {
    this.toast(message, 3000, success ? 'Matchtoast' : 'NotMatchtoast');
  }

  /** Shows a text that takes more than two seconds to read. The next message replaces it. */
  explain(message: string): void {
    this.toast(message, long);
    this.giveWay(message);
  }

  /** Shows toasts one after another, so that none covers the last. A text that is shown or waiting isn't repeated. */
  private toast(text: string, duration: number, cssClass?: string): void {
    const said = [...this.messages];
    if (!text || said.some(message => message.text === text)) return;
    for (const message of said.filter(({ text }) => this.refusals.has(text))) {
      this.messages.delete(message);
      void message.toast?.dismiss();
    }
    const message: Message = { text };
    this.messages.add(message);
    const done = (): boolean => this.messages.delete(message);
    this.lastMessage = this.lastMessage.then(() => this.show(message, duration, cssClass)).then(done, done);
  }

  private async show(message: Message, duration: number, cssClass?: string): Promise<void> {
    const toast = await this.toastCtrl.create({
      message: message.text,
      duration,
      cssClass,
      position: 'middle',
      htmlAttributes: duration === long ? { 'data-page': location.pathname } : {},
    });
    // Another message has replaced this one before its turn.
    if (!this.messages.has(message)) return toast.remove();
    message.toast = toast;
    // Escape closes the last overlay in the document, which has to be the dialog below the toast and not the toast.
    toast.parentElement?.prepend(toast);
    const uncover = (tap: MouseEvent): void => {
      if (!isOver(toast, tap)) return;
      // The user can't see the element below the toast, so the tap must not press it.
      tap.preventDefault();
      tap.stopPropagation();
      void toast.dismiss();
    };
    const gone = toast.onDidDismiss();
    await toast.present();
    // Only long toasts can be closed by a tap, and only once they are shown: otherwise the second tap of a double tap
    // on a button would close them unread.
    if (duration === long) addEventListener('click', uncover, true);
    await gone;
    removeEventListener('click', uncover, true);
  }

  /** Lets the next message replace this refusal at once: users who correct their input and save again needn't wait. */
  giveWay(refusal: string): void {
    this.refusals.add(refusal);
  }

  /** Returns the overlay, which the caller must close. */
  showLoading(): Promise<HTMLIonLoadingElement> {
    return this.overlay('Please Wait');
  }

  showLoading_msg(message: string): Promise<HTMLIonLoadingElement> {
    this.isLoading = true;
    return this.overlay(message);
  }

  private async overlay(message: string): Promise<HTMLIonLoadingElement> {
    const page = location.pathname;
    const loading = await this.loadingCtrl.create({
      message,
      showBackdrop: false,
      htmlAttributes: { 'data-page': page },
    });
    if (page === location.pathname) await loading.present();
    else loading.remove();
    return loading;
  }

  /** Closes the caller's own overlay. The top one may belong to another caller or to the next page. */
  async dismiss(loading: HTMLIonLoadingElement): Promise<void> {
    this.isLoading = false;
    await loading.dismiss();
  }

  async showAlert(header: string | undefined, message: string): Promise<void> {
    const alert = await this.alertCtrl.create({ header, message, buttons: ['OK'] });
    await alert.present();
  }

  showHandleAlert = (message: string): Promise<boolean> => confirmed(this, { message, backdropDismiss: false });

  /** The failures of the open dialog, or of the page if there is none. A request that starts now belongs to them. */
  get failures(): Failures {
    return this.dialogs.at(-1) ?? this.pageFailures;
  }

  /** The failures of the shown page, even if a dialog is open above it. */
  get pageFailures(): Failures {
    const page = location.pathname;
    const own = this.pages.get(page) ?? none();
    this.pages.set(page, own);
    return own;
  }

  /** Withdraws the Retry of a failed save when the user does something else: it would save what the page shows then. */
  private goOn(pressed?: Element): void {
    // A second tap on the same button during the save is a double tap.
    if (this.saving && pressed && pressed === this.pressed) return;
    this.pressed = pressed;
    this.hasGoneOn = this.saving > 0;
    for (const failures of [...this.pages.values(), ...this.dialogs]) failures.action = undefined;
  }

  /** Waits for one request of a save. If the user does something else, its later requests get no Retry either. */
  async whileSaving<T>(answer: Promise<T>): Promise<T> {
    this.saving++;
    try {
      return await answer;
    } finally {
      this.saving--;
    }
  }

  get canRetry(): boolean {
    return !!this.failures.action || this.lacksAnswers;
  }

  /** Whether the page, the dialog or the whole app lacks data that a Retry may load. */
  get lacksAnswers(): boolean {
    return this.missing.size + this.failures.loads.size > 0;
  }

  /**
   * Shows the network banner after a failed request. Without a network it stays until the user presses Retry, even if
   * another request fails late, when the network is back. In offline mode, or if only the server failed, it disappears
   * after two seconds, and with it the offer to repeat an action. If data is missing, a second Retry follows, which
   * loads it. Offline users without a network expect this one to save as well, so for them it also repeats the action.
   * Failed loads are offered until they succeed or the page closes. Pass the same function as `again` each time, so
   * that `forgetFailed` can remove it once the data has arrived.
   */
  internetchecker(again?: () => unknown, kind: 'LOAD' | 'ACTION' = 'LOAD'): void {
    const { failures } = this;
    clearTimeout(this.bannerTime);
    if (kind === 'ACTION') failures.action = this.hasGoneOn ? undefined : again;
    else if (again) failures.loads.add(again);
    const isMissing = !navigator.onLine || this.netstatus === 'NOT CONNECTED';
    this.netstatus = isMissing ? 'NOT CONNECTED' : 'SERVER';
    if (isMissing && this.live_offline !== 'OFFLINE') return;
    this.bannerTime = setTimeout(() => {
      if (!isMissing || !this.lacksAnswers) failures.action = undefined;
      this.netstatus = '';
    }, 2000);
  }

  /**
   * Records a failed load for `asker`, the page or dialog that requested it. The banner is only shown while `asker` is
   * still in front, and not if `tell` reports the failure in the page's own way.
   */
  missLoad(asker: Failures, again?: () => unknown, tell?: () => void): void {
    if (again) asker.loads.add(again);
    if (tell) tell();
    else if (asker === this.failures) this.internetchecker();
  }

  retryFailed(): void {
    const { failures, missing } = this;
    const failed = [failures.action, ...failures.loads, ...missing];
    Object.assign(failures, { action: undefined, loads: new Set() });
    missing.clear();
    this.netstatus = '';
    for (const again of failed) void again?.();
  }

  /** Hides the banner and withdraws the Retry of a save. Failed loads can still be repeated. */
  hideBanner(): void {
    this.netstatus = '';
    this.failures.action = undefined;
  }

  /**
   * Called when another page is shown, where no Retry may repeat a save of the previous one. `kept` are the pages that
   * stay open below it.
   */
  changePage(kept: string[]): void {
    this.goOn();
    this.dialogs = [];
    this.pages = new Map([...this.pages].filter(([page]) => kept.includes(page)));
    this.netstatus = '';
    // Closes the loading overlays and long toasts of the previous page, which would cover this one.
    const overlays = 'ion-loading, ion-toast[data-page]';
    for (const overlay of document.querySelectorAll<HTMLIonLoadingElement | HTMLIonToastElement>(overlays)) {
      if (overlay.dataset['page'] !== location.pathname) void overlay.dismiss();
    }
  }

  /** Removes a load that has succeeded meanwhile, so that a Retry doesn't repeat it. */
  forgetFailed(again: () => unknown): void {
    for (const { loads } of [...this.pages.values(), ...this.dialogs]) loads.delete(again);
    this.hideSettled();
  }

  forgetFailedSave(): void {
    this.failures.action = undefined;
    this.hideSettled();
  }

  private hideSettled(): void {
    if (!this.failures.loads.size && !this.failures.action) this.netstatus = '';
  }

  /**
   * Gives an opening dialog its own failures. Call the returned function when the dialog closes: it discards them,
   * because a Retry must not save what the user has given up, and brings back the page's banner.
   */
  setFailuresAside(): () => void {
    const { netstatus } = this;
    const isHere = staysHere();
    const own = none();
    this.dialogs.push(own);
    this.netstatus = '';
    return () => {
      this.dialogs = this.dialogs.filter(dialog => dialog !== own);
      if (isHere()) this.netstatus = netstatus === 'NOT CONNECTED' ? netstatus : '';
    };
  }

  async ucallpg(code: string): Promise<void> {
    if (this.call_subadmin !== 'NO') return this.showtoast('Please wait for a moment..');
    // The second navigation of a double tap would skip the question whether to leave a form with unsaved input.
    if (this.leadingTo === code) return;
    this.leadingTo = code;
    try {
      await this.navCtrl.navigateRoot(bottomBar[code]);
    } finally {
      if (this.leadingTo === code) this.leadingTo = '';
    }
  }

  getprimclr = (): string => themeColour('--prim-clr');
  getsecclr = (): string => themeColour('--sec-clr');
  getnormaltxtclr = (): string => themeColour('--normal-txt-clr');
  getgreenclr = (): string => themeColour('--app-green');
  getblueclr = (): string => themeColour('--app-blue');
  getlightprimclr = (): string => themeColour('--light-prim-clr');

  // Nothing calls this yet
  getheadtxtclr = (): string => themeColour('--head-txt-clr');
}

/** Reads a colour of the edition, which is set on `ion-app`. The document's root has only the common colours. */
const themeColour = (name: string): string =>
  getComputedStyle(document.querySelector('ion-app') ?? document.documentElement)
    .getPropertyValue(name)
    .trim();
