import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { money } from '../../platform/money';
import { PartyMaster } from '../../session/party-master';
import { SelectedPartyState } from '../../session/rows';
import { CurrentPartyDetail } from '../../session/rows/attendance';
import { UserService } from '../../session/user/user.service';
import { isSameParty } from '../../shared/attendance/base-party';
import { CurrentParty } from '../../shared/party/current-party';
import { partyNamed } from '../../shared/party/find-party';
import { CheckinEntry, knownOf } from './checkin-entry';

interface VisitButton {
  name: string;
  code: string;
  /** The amount that was collected or ordered during the open visit. */
  amount: string;
}

/** The buttons that the company adds beside Save (sale, collection, expense), with the open visit's amounts. */
@Injectable()
export class VisitButtons {
  private readonly user = inject(UserService);
  private readonly nav = inject(NavController);
  private readonly parties = inject(PartyMaster);
  private readonly current = inject(CurrentParty);
  private detail?: CurrentPartyDetail;
  /** The open visit's party, kept while another page works with the form's party. */
  private open?: SelectedPartyState;

  show(detail?: CurrentPartyDetail): void {
    this.detail = detail;
  }

  /** The open visit, if it is at the form's party or the form has no party yet. */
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
        return { name: NAME ?? '', code, amount: Number(amounts[code]) ? money(amounts[code]) : '' };
      });
  }

  private pageOf(code: string): string {
    if (code === 'expenses' || code === 'collection') return '/expenses';
    if (code !== 'saleorder' || this.user.app_form !== 'RETAILPOS') return '';
    return this.user.sale_mode === 'WEBDEALER' ? '/saleord-fre' : '/kot';
  }

  /** Hands the form's party over to the button's page and opens it. If the user stays here, the handover is undone. */
  async callpg(code: string, entry: CheckinEntry): Promise<void> {
    const { user } = this;
    const { selected_party = [], selectedpage, COL_SALE_CALLED, collection_expense } = user;
    user.selectedpage = code;
    user.calledfrom_dash = 'DASHBOARD';
    this.current.isHanded = !!entry.party;
    if (entry.party) await this.hand(entry);
    if (code === 'saleorder') {
      user.COL_SALE_CALLED = 'SALEORDER';
      user.TYPE = '';
      user.k_calledfrom = 'RETAILPOS';
    } else {
      user.collection_expense = code === 'collection' ? 'COLLECTION' : 'EXPENSE';
      if (code === 'collection') user.COL_SALE_CALLED = 'COLLECTION';
    }
    if (await this.nav.navigateForward(this.pageOf(code))) return void (this.open = selected_party);
    this.current.isHanded = false;
    Object.assign(user, { selected_party, selectedpage, COL_SALE_CALLED, collection_expense });
  }

  private async hand(entry: CheckinEntry): Promise<void> {
    const { rows } = await this.parties.read();
    this.user.selected_party = [partyNamed(rows, entry.party, knownOf(entry)) ?? { PARTY: entry.party }];
  }

  /** Puts the open visit's party back in place of the one that was handed over to the other page. */
  comeBack(): void {
    this.current.isHanded = false;
    if (this.open) this.user.selected_party = this.open;
    this.open = undefined;
  }
}
