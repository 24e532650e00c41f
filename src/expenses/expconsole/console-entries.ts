import { computed, inject, Injectable, signal } from '@angular/core';
import { tap } from 'rxjs';
import { filled, stamp } from '../../platform/form';
import { searchText, wantedText } from '../../platform/rows';
import { StatusReply } from '../../session/rows';
import {
  ExpenseConsoleReply,
  ExpenseConsoleRow,
  ExpenseMerchantsReply,
  ExpenseUsersReply,
} from '../../session/rows/expenses';
import { UserService } from '../../session/user/user.service';
import { NewestRequest } from '../../shared/request/newest-request';
import { Period, thisDay } from '../../shared/report/periods';
import { ConsoleScope } from '../report-rows';

/** The name of the only entry in a list, or "ALL" if there are several or none. */
const onlyOrAll = (count?: number | string, name?: string): string => (Number(count) === 1 && name ? name : 'ALL');

/**
 * The entries of the console. They take three requests in turn: for the users, for their merchants, and for the
 * entries. A newer choice cancels the earlier requests.
 */
@Injectable()
export class ConsoleEntries {
  private readonly user = inject(UserService);
  private readonly request = inject(NewestRequest);

  scope: ConsoleScope = { period: thisDay(), usr: '', merchant: '' };
  readonly searchterm = signal('');
  /** Undefined until the entries are loaded. */
  private readonly rows = signal<ExpenseConsoleRow[] | undefined>(undefined);
  readonly hasAnswer = computed(() => !!this.rows());
  private readonly texts = computed(() => this.rows()?.map(row => searchText(row, ['PARTY', 'USR', 'CTG'])) ?? []);
  readonly shown = computed(() => {
    const wanted = wantedText(this.searchterm());
    const [rows, texts] = [this.rows() ?? [], this.texts()];
    return wanted ? rows.filter((_, i) => texts[i].includes(wanted)) : rows;
  });

  get waiting(): boolean {
    return this.request.waiting;
  }

  /** Loads a period. Without `usr`, administrators get the entries of all users; others always get their own. */
  load(period: Period, usr = ''): void {
    const own = this.user.agent_dealer === 'ADMIN' ? usr : this.user.varUsr;
    this.begin({ period, usr: own, merchant: '' });
    if (own) this.merchantlist();
    else this.usrlist();
  }

  /** Loads another period for the same user. */
  merchantlist1(period: Period): void {
    this.begin({ ...this.scope, period, merchant: '' });
    this.merchantlist(false);
  }

  private begin(scope: ConsoleScope): void {
    this.scope = scope;
    this.rows.set(undefined);
  }

  private usrlist(): void {
    const body = filled({ mode: this.user.collection_expense }) + stamp();
    this.request.ask(this.user.p_service<ExpenseUsersReply>('expconuser.php', body), answer => {
      if (this.refuses(answer)) return;
      this.scope.usr = onlyOrAll(answer.COUNT, answer.USERS?.[0]?.USR);
      this.merchantlist();
    });
  }

  /** Requests the merchants, with `ofMode` only those of the current mode, expenses or collections. */
  private merchantlist(ofMode = true): void {
    const { agent_dealer, varUsr, collection_expense } = this.user;
    const asked = { logusrsts: agent_dealer, expuser: varUsr, ...(ofMode && { mode: collection_expense }) };
    const failed = ({ message }: Error): void =>
      this.user.errtoast(`Result error while getting Merchants List->${message}`, false);
    const request = this.user
      .p_service<ExpenseMerchantsReply>('expconmrc.php', filled(asked) + stamp())
      .pipe(tap({ error: failed }));
    this.request.ask(request, answer => {
      if (this.refuses(answer)) return;
      this.scope.merchant = onlyOrAll(answer.COUNT, answer.MERCHANTS?.[0]?.MERCHANTS);
      this.expensesview();
    });
  }

  private expensesview(): void {
    const { agent_dealer, collection_expense, pkgmode } = this.user;
    const { period, usr, merchant } = this.scope;
    const body = filled({
      mode: collection_expense,
      fdt: period.from,
      tdt: period.to,
      expuser: usr,
      merchant,
      logusrsts: agent_dealer,
      PKGMODE: pkgmode,
    });
    this.request.ask(this.user.p_service<ExpenseConsoleReply>('expconsole.php', body + stamp()), answer => {
      if (this.refuses(answer)) return;
      // The server's table also contains other kinds of records.
      this.rows.set((answer.EXPENSES ?? []).filter(({ VAR1 }) => VAR1 === 'EXPENSE'));
      this.user.errtoast(answer.MESSAGE ?? '', true);
    });
  }

  private refuses({ STATUS, MESSAGE, COUNT }: StatusReply & { COUNT?: number }): boolean {
    if (STATUS !== 'error') return false;
    this.rows.set([]);
    this.user.errtoast(`${MESSAGE}->${COUNT}`, false);
    return true;
  }
}
