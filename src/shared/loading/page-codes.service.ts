import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { UserService } from '../../session/user/user.service';
import { Pickers } from '../picker/pickers.service';

type Mode = Pick<UserService, 'app_type' | 'live_offline'>;

const visitPages: Record<string, string> = { COMPLAINT: 'complaint-in', TASK: 'task-in' };
const fieldEditions = ['DORVIK', 'SUPERVISOR', 'MARKETING'];

const partyPage = ({ live_offline }: Mode): string => (live_offline === 'OFFLINE' ? 'new-party-offline' : 'newparty');

function visitPage({ app_type, live_offline }: Mode): string {
  if (fieldEditions.includes(app_type)) return live_offline === 'OFFLINE' ? 'checkin-offline' : 'checkin';
  return visitPages[app_type] ?? 'checkinproject';
}

const codes: Record<string, string | ((mode: Mode) => string | undefined)> = {
  home: 'new-task-in',
  cparty: partyPage,
  ANALYSIS: 'vodash',
  followup: 'followup',
  task_sts: 'taskstatus',
  vstrep: 'vstconsole',
  unvsearch: 'unvsearch',
  visit: visitPage,
  expenses: 'expenses',
  checkout: ({ live_offline }) => ({ LIVE: 'checkout', OFFLINE: 'checkout-offline' })[live_offline],
  sendwhatsapp: 'sendwhatsapp',
};

/** The route for a page code. It depends on the user's edition, and on whether they are an offline user. */
export function pageOf(code: string, mode: Mode): string | undefined {
  const page = codes[code];
  return typeof page === 'function' ? page(mode) : page;
}

/** The route of the sale screen that the company uses. */
const salePage = ({ sale_mode }: Pick<UserService, 'sale_mode'>): string =>
  sale_mode === 'WEBDEALER' ? 'saleord-fre' : 'kot';

/** Opens the main pages by their codes, for the navigation strip and for pages with buttons of their own. */
@Injectable({ providedIn: 'root' })
export class PageCodes {
  private readonly user = inject(UserService);
  private readonly nav = inject(NavController);
  private readonly pickers = inject(Pickers);

  /** Returns whether a page was opened. */
  async callpg(code: string): Promise<boolean> {
    this.user.selectedpage = code;
    this.user.calledfrom_dash = 'DASHBOARD';
    if (code === 'partylist') return this.pickParty();
    if (code === 'saleorder') return this.sale_ord();
    const page = pageOf(code, this.user);
    return !!page && (await this.nav.navigateRoot(`/${page}`));
  }

  private async pickParty(): Promise<boolean> {
    if (this.user.fix_party === 'Y') this.user.showtoast('Party Selection not allowed.');
    if (this.user.fix_party !== 'N') return false;
    const picked = await this.pickers.party();
    if (!picked) return false;
    this.user.selected_party = [{ data: picked }];
    this.user.varParty = picked.party ?? '';
    const { app_type, complaint_allowed, live_offline } = this.user;
    const project = live_offline !== 'OFFLINE' && app_type === 'PROJECT' && complaint_allowed === 'N';
    return this.nav.navigateRoot(project ? '/checkinproject' : `/${partyPage(this.user)}`);
  }

  /** Opens the company's sale screen. Returns whether it was opened. */
  async sale_ord(): Promise<boolean> {
    this.user.sale_purchase = 'SALE';
    if (this.user.app_form !== 'RETAILPOS') {
      this.user.showtoast('Form not defined.');
      return false;
    }
    this.user.TYPE = '';
    this.user.k_calledfrom = 'RETAILPOS';
    return this.nav.navigateForward(`/${salePage(this.user)}`);
  }
}
