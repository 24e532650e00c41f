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
    // Keeps the company's code for this attempt, because another tab may open another company's link meanwhile.
    this.attempt.s_val = linked || this.user.tenant();
    if (linked) void this.keepCompany(linked);
    this.attempt.notice = this.session.whyEnded;
    if (this.secureAddress) void this.getstore();
  }

  /** Stores the link's company, since an installed app starts without the link. A logged-in user's company stays. */
  private async keepCompany(code: string): Promise<void> {
    // Without a stored company nothing is awaited, because a start of the app meanwhile would open the default company.
    const holder = localStorage.getItem('S') && (await this.user.storage.holder().catch(() => ''));
    if (!holder) localStorage.setItem('S', code);
  }

  private async getstore(): Promise<void> {
    try {
      await this.attempt.getstore();
    } catch (failure) {
      // Only a `DOMException` tells that the browser can't store anything. Full storage or missing files don't.
      if (!(failure instanceof DOMException)) throw failure;
      this.keepsNothing = true;
    }
  }

  /** Marks the password as typed and not remembered. Meanwhile the files of the page after the login are loaded. */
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
