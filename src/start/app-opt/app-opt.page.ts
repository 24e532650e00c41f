import { Component, inject, OnDestroy, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { firstValueFrom, forkJoin } from 'rxjs';
import { AppStorage, StorageFailure } from '../../session/storage';
import { BarComponent } from '../../shared/bar/bar.component';
import { answerOf } from '../../shared/request/answer';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { noMasters } from '../../session/company-masters';
import { giveQueuesByLogin, queueOwner } from '../../session/queues';
import { CompanyRow, GentblRow, ItemRow, LoginRow, SaveReply } from '../../session/rows';
import { Session } from '../../session/session.service';
import { UserService } from '../../session/user/user.service';

interface CompanyEdition {
  APP_TYPE: string;
  CONNSTR: string;
  CONNUSR: string;
}

interface Answers {
  companyinfo: CompanyRow[];
  productinfo?: ItemRow[];
}

/** Lets users who may work in several editions choose one. */
@Component({
  selector: 'app-app-opt',
  templateUrl: './app-opt.page.html',
  styleUrl: './app-opt.page.scss',
  imports: [BarComponent, IonContent, NetworkBannerComponent],
})
export class AppOptPage implements OnInit, OnDestroy {
  protected readonly user = inject(UserService);
  private readonly session = inject(Session);
  private readonly storage = inject(AppStorage);

  protected apptype_list: (GentblRow & { ALLOWED: 'Y' | 'N' })[] = [];
  protected waiting = true;
  /** Whether the editions are loaded. Before that, an empty list doesn't mean that there are none. */
  protected loaded = false;
  private comp_appdetail: CompanyEdition[] = [];
  private loading?: HTMLIonLoadingElement;
  private isLeft = false;

  ngOnInit(): void {
    void this.loadEditions();
  }

  /** A user who goes back while another company is loading stays with the present one. */
  ngOnDestroy(): void {
    this.isLeft = true;
    void this.loading?.dismiss();
  }

  readonly loadEditions = async (): Promise<void> => {
    this.waiting = true;
    const asked = forkJoin([
      this.user.p_service<GentblRow[] | SaveReply>('getcommon_gentbl.php', '&TYPE=APP_TYPE'),
      this.user.getapps_opt<CompanyEdition[]>(),
    ]);
    const [editions, allowed] = (await answerOf(this.user, asked, this.loadEditions)) ?? [];
    this.waiting = false;
    if (!editions || !allowed) return;
    this.loaded = true;
    if (!Array.isArray(editions)) return this.user.showtoast(editions.message ?? '');
    this.comp_appdetail = allowed;
    this.apptype_list = editions.map(row => ({ ...row, ALLOWED: this.editionOf(row) ? 'Y' : 'N' }));
  };

  private editionOf = ({ NAME }: GentblRow): CompanyEdition | undefined =>
    this.comp_appdetail.find(({ APP_TYPE }) => APP_TYPE === NAME);

  /** Switches to the edition's company, or stays with the present one if that fails. */
  async set_apptype(row: GentblRow): Promise<void> {
    const edition = this.editionOf(row);
    if (!edition || this.waiting) return;
    this.waiting = true;
    this.loading = await this.user.showLoading();
    try {
      const answers = await this.askFor(edition);
      if (answers && !this.isLeft) await this.enter(edition, answers);
    } catch (failure) {
      if (failure instanceof StorageFailure) throw failure;
      if (!this.isLeft) this.user.internetchecker(() => this.set_apptype(row), 'ACTION');
    } finally {
      void this.loading?.dismiss();
      this.waiting = false;
    }
  }

  /** Loads the data that a login would bring. Undefined if the user has no access to that company. */
  private async askFor(edition: CompanyEdition): Promise<Answers | undefined> {
    const companyinfo = await this.askAs(edition, () => firstValueFrom(this.user.compinfo()));
    if (companyinfo[0]?.errocr === 'error') {
      this.user.errtoast(companyinfo[0].message ?? '', false);
      return undefined;
    }
    const items = await this.askAs(edition, () => this.session.newLogin().loadItems());
    return items && { companyinfo, productinfo: items.length ? items : undefined };
  }

  /** Sends a request with the edition's connection, and restores the present one at once for all other requests. */
  private askAs<T>({ CONNSTR, CONNUSR, APP_TYPE }: CompanyEdition, ask: () => Promise<T>): Promise<T> {
    const { user } = this;
    const { varCstr, varCusr, app_type } = user;
    const connect = (connection: Pick<UserService, 'varCstr' | 'varCusr' | 'app_type'>): void => {
      Object.assign(user, connection);
      user.setvarParam();
    };
    connect({ varCstr: CONNSTR, varCusr: CONNUSR, app_type: APP_TYPE });
    try {
      return ask();
    } finally {
      connect({ varCstr, varCusr, app_type });
    }
  }

  /** Stores the edition as a login would, and resumes it like a restart of the app, with its own rights and parties. */
  private async enter({ CONNSTR, CONNUSR, APP_TYPE }: CompanyEdition, answers: Answers): Promise<void> {
    const { storage, user } = this;
    const [row, ...rest] = (await this.storage.get<LoginRow[]>('logininfo')) ?? [];
    const changed = { ...row, connstr: CONNSTR, connusr: CONNUSR, app_type: APP_TYPE, real_app_type: 'OPTION' };
    const entries = { ...noMasters, ...answers, logininfo: [changed, ...rest] };
    // An edition may have its own database or even its own company, so the name has the edition and the company.
    const company = [user.tenant(), APP_TYPE, answers.companyinfo[0]?.NAME || CONNUSR].join('/');
    await giveQueuesByLogin(company, queueOwner(CONNUSR, user.varUsr), storage, entries);
    localStorage.setItem('DEALER_DASH', 'Y');
    await this.session.resume();
  }
}
