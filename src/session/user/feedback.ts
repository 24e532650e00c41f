import { inject } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { UserState } from './state';

export const bottomBar: Record<string, string> = {
  dashboard: '/dashboard',
  followup: '/followup',
  ANALYSIS: '/vodash',
  vstrep: '/vstconsole',
};

/** What the app tells the user: toasts, overlays, alerts and the network banner. */
export class UserFeedback extends UserState {
  readonly toastCtrl = inject(ToastController);
  readonly loadingCtrl = inject(LoadingController);
  readonly alertCtrl = inject(AlertController);
  readonly navCtrl = inject(NavController);
  /** The overlay opened last; who opened it closes it. */
  _loading?: HTMLIonLoadingElement;
  private bannerTime?: ReturnType<typeof setTimeout>;
  /** What the banner's Retry does again: whatever could not be loaded, and the last save. */
  private readonly failedLoads = new Set<() => unknown>();
  private failedSave?: () => unknown;

  showtoast(message: string): void {
    void this.toast(message, 2000);
  }

  errtoast(message: string, success: boolean | number): void {
    void this.toast(message, 3000, success ? 'Matchtoast' : 'NotMatchtoast');
  }

  private async toast(message: string, duration: number, cssClass?: string): Promise<void> {
    const toast = await this.toastCtrl.create({ message, duration, cssClass, position: 'middle' });
    await toast.present();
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
    const alert = await this.alertCtrl.create({ header, message, mode: 'ios', buttons: ['OK'] });
    await alert.present();
  }

  async showHandleAlert(message: string): Promise<boolean> {
    const alert = await this.alertCtrl.create({
      message,
      mode: 'ios',
      backdropDismiss: false,
      buttons: [
        { text: 'Yes', role: 'yes' },
        { text: 'No', role: 'no' },
      ],
    });
    await alert.present();
    return (await alert.onDidDismiss()).role === 'yes';
  }

  /**
   * Raises the network banner after a failed call, which its Retry repeats. In "LIVE" mode a missing network stays shown
   * until then.
   */
  internetchecker(again?: () => unknown, kind: 'LOAD' | 'SAVE' = 'LOAD'): void {
    clearTimeout(this.bannerTime);
    if (kind === 'SAVE') this.failedSave = again;
    else if (again) this.failedLoads.add(again);
    this.netstatus = navigator.onLine ? 'SERVER' : 'NOT CONNECTED';
    if (!navigator.onLine && this.live_offline !== 'OFFLINE') return;
    this.bannerTime = setTimeout(() => this.forgetFailures(), 2000);
  }

  retryFailed(): void {
    const failed = [this.failedSave, ...this.failedLoads];
    this.forgetFailures();
    for (const again of failed) void again?.();
  }

  /** Takes the banner away with what it would repeat: another page must not run this one's calls. */
  forgetFailures(): void {
    this.netstatus = '';
    this.failedLoads.clear();
    this.failedSave = undefined;
  }

  /** What was saved at last must not be saved again by a Retry. */
  forgetFailedSave(): void {
    this.failedSave = undefined;
    if (!this.failedLoads.size) this.netstatus = '';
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
