import { Component, inject, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { firstValueFrom, forkJoin } from 'rxjs';
import { AppStorage, StorageFailure } from '../../session/storage';
import { BarComponent } from '../../shared/bar/bar.component';
import { answerOf } from '../../shared/request/answer';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { forgetMasters, noMasters } from '../../session/company-masters';
import { giveQueuesTo, queueOwner } from '../../session/queues';
import { CompanyRow, GentblRow, ItemRow, LoginRow, SaveReply } from '../../session/rows';
import { Session } from '../../session/session.service';
import { UserService } from '../../session/user/user.service';

interface CompanyEdition {
  APP_TYPE: string;
  CONNSTR: string;
  CONNUSR: string;
}

/** Where a user who may work in several editions picks one. */
@Component({
  selector: 'app-app-opt',
  templateUrl: './app-opt.page.html',
  styleUrl: './app-opt.page.scss',
  imports: [BarComponent, IonContent, NetworkBannerComponent],
})
export class AppOptPage implements OnInit {
  protected readonly user = inject(UserService);
  private readonly session = inject(Session);
  private readonly storage = inject(AppStorage);

  protected apptype_list: (GentblRow & { ALLOWED: 'Y' | 'N' })[] = [];
  protected waiting = true;
  private comp_appdetail: CompanyEdition[] = [];

  ngOnInit(): void {
    void this.loadEditions();
  }

  async loadEditions(): Promise<void> {
    this.waiting = true;
    const asked = forkJoin([
      this.user.p_service<GentblRow[] | SaveReply>('getcommon_gentbl.php', '&TYPE=APP_TYPE'),
      this.user.getapps_opt<CompanyEdition[]>(),
    ]);
    const [editions, allowed] = (await answerOf(this.user, asked, () => this.loadEditions())) ?? [];
    this.waiting = false;
    if (!editions || !allowed) return;
    if (!Array.isArray(editions)) return this.user.showtoast(editions.message ?? '');
    this.comp_appdetail = allowed;
    this.apptype_list = editions.map(row => ({ ...row, ALLOWED: this.editionOf(row) ? 'Y' : 'N' }));
  }

  private editionOf = ({ NAME }: GentblRow): CompanyEdition | undefined =>
    this.comp_appdetail.find(({ APP_TYPE }) => APP_TYPE === NAME);

  /** Works with the edition's company from here on, or stays with the present one when that fails. */
  async set_apptype(row: GentblRow): Promise<void> {
    const edition = this.editionOf(row);
    if (!edition || this.waiting) return;
    const { varCstr, varCusr, app_type, allItemsList } = this.user;
    this.waiting = true;
    await this.user.showLoading();
    const loading = this.user._loading;
    let entered = false;
    try {
      entered = await this.enter(edition);
    } catch (failure) {
      if (failure instanceof StorageFailure) throw failure;
      this.user.internetchecker(() => this.set_apptype(row), 'ACTION');
    } finally {
      void loading?.dismiss();
      this.waiting = false;
      if (!entered) {
        this.user.varCstr = varCstr;
        this.user.varCusr = varCusr;
        this.user.app_type = app_type;
        this.user.allItemsList = allItemsList;
        this.user.setvarParam();
      }
    }
  }

  private async enter({ CONNSTR, CONNUSR, APP_TYPE }: CompanyEdition): Promise<boolean> {
    this.user.varCstr = CONNSTR;
    this.user.varCusr = CONNUSR;
    this.user.app_type = APP_TYPE;
    this.user.allItemsList = [];
    this.user.setvarParam();
    const company = await firstValueFrom(this.user.compinfo());
    if (company[0]?.errocr === 'error') {
      this.user.errtoast(company[0].message ?? '', false);
      return false;
    }
    const login = this.session.newLogin();
    const items = await login.loadItems();
    if (!items) return false;
    await this.keep({ CONNSTR, CONNUSR, APP_TYPE }, company, items);
    await login.openpage();
    return true;
  }

  private async keep(
    { CONNSTR, CONNUSR, APP_TYPE }: CompanyEdition,
    company: CompanyRow[],
    items: ItemRow[],
  ): Promise<void> {
    const [row, ...rest] = (await this.storage.get<LoginRow[]>('logininfo')) ?? [];
    const changed = { ...row, connstr: CONNSTR, connusr: CONNUSR, app_type: APP_TYPE, real_app_type: 'OPTION' };
    await giveQueuesTo(queueOwner(CONNUSR, this.user.varUsr), this.storage, {
      ...noMasters,
      logininfo: [changed, ...rest],
      companyinfo: company,
      productinfo: items.length ? items : undefined,
    });
    forgetMasters(this.user);
    this.user.allItemsList = items;
    localStorage.setItem('app_type', APP_TYPE);
    localStorage.setItem('DEALER_DASH', 'Y');
    this.user.setvarCompinfo(company);
    this.user.storecompglbl(company);
  }
}
