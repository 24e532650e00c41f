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
  /** What was collected or ordered on the open visit. */
  amount: string;
}

/** The company's own buttons beside Save, with what the open visit has brought so far. */
@Injectable()
export class VisitButtons {
  private readonly user = inject(UserService);
  private readonly nav = inject(NavController);
  private readonly parties = inject(PartyMaster);
  private readonly current = inject(CurrentParty);
  private detail?: CurrentPartyDetail;
  /** What was known of the open visit when a sale began. */
  private open?: SelectedPartyState;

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
        return { name: NAME ?? '', code, amount: Number(amounts[code]) ? money(amounts[code]) : '' };
      });
  }

  private pageOf(code: string): string {
    if (code === 'expenses' || code === 'collection') return '/expenses';
    if (code !== 'saleorder' || this.user.app_form !== 'RETAILPOS') return '';
    return this.user.sale_mode === 'WEBDEALER' ? '/saleord-fre' : '/kot';
  }

  /** The next page sells to the form's party, or collects from it. Who stays after all has led nowhere. */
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

  /** The form knows the open visit again, and not the party that it had handed over. */
  comeBack(): void {
    this.current.isHanded = false;
    if (this.open) this.user.selected_party = this.open;
    this.open = undefined;
  }
}
