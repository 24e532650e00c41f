import { Component, inject, OnInit } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import type { ViewDidLeave } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { modals, pages } from '../../pages';
import { keepsNothing } from '../../platform/lent-storage';
import { canSeal } from '../../platform/seal';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { Session } from '../../session/session.service';
import { UserService } from '../../session/user/user.service';

@Component({
  selector: 'app-login',
  templateUrl: './login.page.html',
  styleUrl: './login.page.scss',
  imports: [FormsModule, IonContent, NetworkBannerComponent],
})
export class LoginPage implements OnInit, ViewDidLeave {
  private readonly user = inject(UserService);
  private readonly route = inject(ActivatedRoute);
  private readonly session = inject(Session);
  protected readonly attempt = this.session.newLogin();
  protected readonly secureAddress = canSeal();
  protected keepsNothing = keepsNothing();

  ngOnInit(): void {
    localStorage.setItem('loadtime', 'NO');
    const linked = this.route.snapshot.queryParamMap.get('id');
    // Another tab may open another company's link meanwhile.
    this.attempt.s_val = linked || this.user.tenant();
    if (linked) void this.keepCompany(linked);
    this.attempt.notice = this.session.whyEnded;
    if (this.secureAddress) void this.getstore();
  }

  /** The app may be installed from here, and then starts without the link. Who works on this device keeps his company. */
  private async keepCompany(code: string): Promise<void> {
    // The first link counts at once: a start that comes before the answer would lead into the default company.
    const holder = localStorage.getItem('S') && (await this.user.storage.holder().catch(() => ''));
    if (!holder) localStorage.setItem('S', code);
  }

  private async getstore(): Promise<void> {
    try {
      await this.attempt.getstore();
    } catch (failure) {
      // Neither a full device nor missing files of the next page tell anything about the browser.
      if (!(failure instanceof DOMException)) throw failure;
      this.keepsNothing = true;
    }
  }

  /** What is typed counts as a password, not as its remembered form. Meanwhile the landing page's files come. */
  typed(): void {
    this.attempt.clicktyp = 'MANUAL';
    pages['new-task-in']()
      .then(modals.popover)
      .catch(() => undefined);
  }

  login(): void {
    void this.attempt.login();
  }

  ionViewDidLeave(): void {
    this.user.call_afterlogin = 'YES';
  }
}
