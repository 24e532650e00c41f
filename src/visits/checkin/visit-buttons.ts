import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { CurrentPartyDetail } from '../../session/rows/attendance';
import { UserService } from '../../session/user/user.service';
import { isSameParty } from '../../shared/attendance/base-party';

interface VisitButton {
  name: string;
  code: string;
  /** What was collected or ordered on the open visit. */
  amount: number;
}

/** The company's own buttons beside Save, with what the open visit has brought so far. */
@Injectable()
export class VisitButtons {
  private readonly user = inject(UserService);
  private readonly nav = inject(NavController);
  private detail?: CurrentPartyDetail;

  show(detail?: CurrentPartyDetail): void {
    this.detail = detail;
  }

  /** The open visit, where the form is about its party. */
  private at(party: string): CurrentPartyDetail | undefined {
    const open = this.detail?.VISIT_DETAIL?.PARTY;
    return open && (!party || isSameParty(open, party)) ? this.detail : undefined;
  }

  current_visit_dt = (party: string): string => this.at(party)?.VISIT_DETAIL?.DT ?? '';

  of(party: string): VisitButton[] {
    if (this.user.current_party !== 'Y') return [];
    const open = this.at(party);
    const amounts: Record<string, unknown> = {
      saleorder: open?.ORDER_DETAIL?.[0]?.GRAND,
      collection: open?.COLLECTION_DETAIL?.AMT,
    };
    return this.user.other_buttons
      .filter(({ PRODISC, PRODCONS }) => PRODISC === 'Y' && this.pageOf(PRODCONS ?? ''))
      .map(({ NAME, PRODCONS }) => {
        const code = PRODCONS ?? '';
        return { name: NAME ?? '', code, amount: Number(amounts[code]) || 0 };
      });
  }

  private pageOf(code: string): string {
    if (code === 'expenses' || code === 'collection') return '/expenses';
    if (code !== 'saleorder' || this.user.app_form !== 'RETAILPOS') return '';
    return this.user.sale_mode === 'WEBDEALER' ? '/saleord-fre' : '/kot';
  }

  async callpg(code: string): Promise<void> {
    const page = this.pageOf(code);
    const { user } = this;
    user.selectedpage = code;
    user.calledfrom_dash = 'DASHBOARD';
    if (code === 'saleorder') {
      user.COL_SALE_CALLED = 'SALEORDER';
      user.TYPE = '';
      user.k_calledfrom = 'RETAILPOS';
      await this.nav.navigateForward(page);
      return;
    }
    user.collection_expense = code === 'collection' ? 'COLLECTION' : 'EXPENSE';
    if (code === 'collection') user.COL_SALE_CALLED = 'COLLECTION';
    await this.nav.navigateRoot(page);
  }
}
