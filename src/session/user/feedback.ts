import { inject } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { confirmed } from './question';
import { UserState } from './state';

export const bottomBar: Record<string, string> = {
  dashboard: '/dashboard',
  followup: '/followup',
  ANALYSIS: '/vodash',
  vstrep: '/vstconsole',
};

/** What the banner's Retry does again: whatever could not be loaded, and the last save. */
interface Failures {
  loads: Set<() => unknown>;
  save?: () => unknown;
}

/** What the app tells the user: toasts, overlays, alerts and the network banner. */
export class UserFeedback extends UserState {
  readonly toastCtrl = inject(ToastController);
  readonly loadingCtrl = inject(LoadingController);
  readonly alertCtrl = inject(AlertController);
  readonly navCtrl = inject(NavController);
  /** The overlay opened last; who opened it closes it. */
  _loading?: HTMLIonLoadingElement;
  private bannerTime?: ReturnType<typeof setTimeout>;
  /** Asks once more for what the whole app still misses, as after a reload that failed. It stays until that has come. */
  missing?: () => unknown;
  private failures: Failures = { loads: new Set() };
  /** The toasts that are shown or wait for their turn. */
  private readonly messages = new Set<string>();
  private lastMessage: Promise<unknown> = Promise.resolve();

  showtoast(message: string): void {
    this.toast(message, 2000);
  }

  errtoast(message: string, success: boolean | number): void {
    this.toast(message, 3000, success ? 'Matchtoast' : 'NotMatchtoast');
  }

  /** One toast after another, or the last would cover what came before. What is being said isn't said twice. */
  private toast(message: string, duration: number, cssClass?: string): void {
    if (!message || this.messages.has(message)) return;
    this.messages.add(message);
    const show = async (): Promise<void> => {
      const toast = await this.toastCtrl.create({ message, duration, cssClass, position: 'middle' });
      // Escape reaches the last overlay alone, which is to be the dialog that the toast lies over.
      toast.parentElement?.prepend(toast);
      await toast.present();
      await toast.onDidDismiss();
    };
    const done = (): boolean => this.messages.delete(message);
    this.lastMessage = this.lastMessage.then(show).then(done, done);
  }

  showLoading(): Promise<void> {
    return this.overlay('Please Wait');
  }

  showLoading_msg(message: string): Promise<void> {
    this.isLoading = true;
    return this.overlay(message);
  }

  private async overlay(message: string): Promise<void> {
    this._loading = await this.loadingCtrl.create({ message, showBackdrop: false });
    await this._loading.present();
  }

  async dismiss(): Promise<void> {
    this.isLoading = false;
    if (await this.loadingCtrl.getTop()) await this.loadingCtrl.dismiss();
  }

  async showAlert(header: string | undefined, message: string): Promise<void> {
    const alert = await this.alertCtrl.create({ header, message, buttons: ['OK'] });
    await alert.present();
  }

  showHandleAlert = (message: string): Promise<boolean> => confirmed(this, { message, backdropDismiss: false });

  /**
   * Raises the network banner after a failed call, which its Retry repeats. In "LIVE" mode a missing network stays shown
   * until then, also when a late failure follows after it has come back.
   */
  internetchecker(again?: () => unknown, kind: 'LOAD' | 'SAVE' = 'LOAD'): void {
    clearTimeout(this.bannerTime);
    if (kind === 'SAVE') this.failures.save = again;
    else if (again) this.failures.loads.add(again);
    const isMissing = !navigator.onLine || this.netstatus === 'NOT CONNECTED';
    this.netstatus = isMissing ? 'NOT CONNECTED' : 'SERVER';
    if (isMissing && this.live_offline !== 'OFFLINE') return;
    this.bannerTime = setTimeout(() => this.forgetFailures(), 2000);
  }

  retryFailed(): void {
    const { save, loads } = this.failures;
    this.forgetFailures();
    for (const again of [save, ...loads]) void again?.();
  }

  /** Takes the banner away with what it would repeat: another page must not run this one's calls. */
  forgetFailures(): void {
    this.netstatus = '';
    this.failures = { loads: new Set() };
  }

  /** What was answered at last must not be asked again by a Retry. */
  forgetFailed(again: () => unknown): void {
    if (this.failures.loads.delete(again)) this.hideSettled();
  }

  forgetFailedSave(): void {
    this.failures.save = undefined;
    this.hideSettled();
  }

  private hideSettled(): void {
    if (!this.failures.loads.size && !this.failures.save) this.netstatus = '';
  }

  /**
   * A dialog begins without failures, and takes its own along when it closes: no Retry may save what the user has
   * given up there. The page then gets back what this returns.
   */
  setFailuresAside(): () => void {
    const { failures, netstatus } = this;
    const page = location.pathname;
    this.forgetFailures();
    return () => {
      this.forgetFailures();
      if (netstatus === 'NOT CONNECTED' && location.pathname === page) Object.assign(this, { failures, netstatus });
    };
  }

  ucallpg(code: string): void {
    if (this.call_subadmin !== 'NO') {
      this.showtoast('Please wait for a moment..');
      return;
    }
    this.selectedpage = code;
    if (bottomBar[code]) void this.navCtrl.navigateRoot(bottomBar[code]);
  }

  getprimclr = (): string => themeColour('--prim-clr');
  getsecclr = (): string => themeColour('--sec-clr');
  getheadtxtclr = (): string => themeColour('--head-txt-clr');
  getnormaltxtclr = (): string => themeColour('--normal-txt-clr');
  getgreenclr = (): string => themeColour('--app-green');
  getblueclr = (): string => themeColour('--app-blue');
  getlightprimclr = (): string => themeColour('--light-prim-clr');
}

/** Read where the edition sets its colours; the document's root knows only the common ones. */
const themeColour = (name: string): string =>
  getComputedStyle(document.querySelector('ion-app') ?? document.documentElement)
    .getPropertyValue(name)
    .trim();
