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

/** What a page, or a dialog over it, still lacks because nobody answered, and the last thing that its user did in vain. */
export interface Failures {
  loads: Set<() => unknown>;
  action?: () => unknown;
}

const none = (): Failures => ({ loads: new Set() });

interface Message {
  text: string;
  toast?: HTMLIonToastElement;
}

/** How long, in milliseconds, a long sentence stays. */
const long = 8000;

/** Taps go through a toast. */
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
  /** They ask once more for what the whole app still misses, as after a reload that failed. */
  readonly missing = new Set<() => unknown>();
  /** By the pages' addresses. One that waits under another keeps its own. */
  private pages = new Map<string, Failures>();
  private dialogs: Failures[] = [];
  /** How many requests of saves wait for their answer. */
  private saving = 0;
  /** The user has gone on while the last Save ran: the page may show something else by now. */
  private hasGoneOn = false;
  private pressed?: Element;
  /** What is being said, and what waits for its turn. */
  private readonly messages = new Set<Message>();
  private readonly refusals = new Set<string>();
  private lastMessage: Promise<unknown> = Promise.resolve();
  /** The bottom bar's page that is about to open. */
  private leadingTo = '';

  constructor() {
    super();
    // His answers to a question of the Save itself belong to it.
    const stop = onAct(pressed => this.goOn(pressed), 'app-network-banner, ion-alert');
    inject(DestroyRef).onDestroy(stop);
  }

  showtoast(message: string): void {
    this.toast(message, 2000);
  }

  errtoast(message: string, success: boolean | number): void {
    this.toast(message, 3000, success ? 'Matchtoast' : 'NotMatchtoast');
  }

  /** For long sentences, which nobody reads in two seconds. They give way to the next message. */
  explain(message: string): void {
    this.toast(message, long);
    this.giveWay(message);
  }

  /** One toast after another, or the last would cover what came before. What is being said isn't said twice. */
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
    // It has given way before its turn came.
    if (!this.messages.has(message)) return toast.remove();
    message.toast = toast;
    // Escape reaches the last overlay alone, which is to be the dialog that the toast lies over.
    toast.parentElement?.prepend(toast);
    const uncover = (tap: MouseEvent): void => {
      if (!isOver(toast, tap)) return;
      // Nobody means to press what he can't see.
      tap.preventDefault();
      tap.stopPropagation();
      void toast.dismiss();
    };
    const gone = toast.onDidDismiss();
    await toast.present();
    // A short one goes by itself. An impatient second tap on a button must not take a long one away unread.
    if (duration === long) addEventListener('click', uncover, true);
    await gone;
    removeEventListener('click', uncover, true);
  }

  /** Who has mended what was refused, and tries again, is told at once how that went: no message waits for this text. */
  giveWay(refusal: string): void {
    this.refusals.add(refusal);
  }

  /** Hands back the overlay, which its caller closes. */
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

  /** Closes the overlay that its caller opened. The one on top may be another's, or the next page's. */
  async dismiss(loading: HTMLIonLoadingElement): Promise<void> {
    this.isLoading = false;
    await loading.dismiss();
  }

  async showAlert(header: string | undefined, message: string): Promise<void> {
    const alert = await this.alertCtrl.create({ header, message, buttons: ['OK'] });
    await alert.present();
  }

  showHandleAlert = (message: string): Promise<boolean> => confirmed(this, { message, backdropDismiss: false });

  /** What belongs to whoever asks the service now: the open dialog, or else the page. */
  get failures(): Failures {
    return this.dialogs.at(-1) ?? this.pageFailures;
  }

  /** What belongs to the shown page, whatever lies over it. */
  get pageFailures(): Failures {
    const page = location.pathname;
    const own = this.pages.get(page) ?? none();
    this.pages.set(page, own);
    return own;
  }

  /** A Retry saves what the page shows, so it is offered only until its user does something else. */
  private goOn(pressed?: Element): void {
    // An impatient second tap on Save asks for nothing else.
    if (this.saving && pressed && pressed === this.pressed) return;
    this.pressed = pressed;
    this.hasGoneOn = this.saving > 0;
    for (const failures of [...this.pages.values(), ...this.dialogs]) failures.action = undefined;
  }

  /** Waits for one request of a Save. What the user does meanwhile counts for its later ones, too. */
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

  /** Whether something is missing here that a Retry may bring. */
  get lacksAnswers(): boolean {
    return this.missing.size + this.failures.loads.size > 0;
  }

  /**
   * Raises the network banner after a failed call. In "LIVE" mode a missing network stays shown until its Retry, also
   * when a late failure follows after it has come back; else the banner soon goes, and with it the user's action that it
   * would repeat. What could not be loaded is offered until it is here or its page ends: `again` has to be a function that
   * stays the same, or who asks anew by himself leaves an old Retry behind.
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
      failures.action = undefined;
      this.netstatus = '';
    }, 2000);
  }

  /** A load that failed belongs to who asked: the banner tells of it only there, unless the page does so by itself. */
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

  /** Takes the banner away. What the page lacks is still offered. */
  hideBanner(): void {
    this.netstatus = '';
    this.failures.action = undefined;
  }

  /** Another page is shown: no Retry there may repeat a save of this one. `kept` are the pages that go on below it. */
  changePage(kept: string[]): void {
    this.goOn();
    this.dialogs = [];
    this.pages = new Map([...this.pages].filter(([page]) => kept.includes(page)));
    this.netstatus = '';
    // What the last page still waits for holds up nobody here, and what it explained covers nothing.
    const overlays = 'ion-loading, ion-toast[data-page]';
    for (const overlay of document.querySelectorAll<HTMLIonLoadingElement | HTMLIonToastElement>(overlays)) {
      if (overlay.dataset['page'] !== location.pathname) void overlay.dismiss();
    }
  }

  /** What was answered at last must not be asked again by a Retry. */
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
   * A dialog begins without failures, and takes its own along when it closes: no Retry may save what the user has
   * given up there. The page then gets back what this returns.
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
    // A double tap would lay the page over a filled form, past the question.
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

/** Read where the edition sets its colours; the document's root knows only the common ones. */
const themeColour = (name: string): string =>
  getComputedStyle(document.querySelector('ion-app') ?? document.documentElement)
    .getPropertyValue(name)
    .trim();
