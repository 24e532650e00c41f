import { inject, Injectable } from '@angular/core';
import { pairs } from '../../platform/form';
import { PartyMaster } from '../../session/party-master';
import { CurrentPartyDetail } from '../../session/rows/dashboard';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/answer';
import { isOfDay, isSameParty } from '../../shared/attendance/base-party';
import { OpenVisits } from '../../shared/open-visits.service';

/** The party of the open visit, with which the visit forms start where the company wants it. */
@Injectable()
export class CurrentParty {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly parties = inject(PartyMaster);
  private readonly visits = inject(OpenVisits);
  private asked = false;

  async getcurrent_party(): Promise<void> {
    if (this.user.current_party !== 'Y') return;
    if (this.user.live_offline !== 'LIVE') return this.fromDevice();
    if (this.asked) return;
    this.asked = true;
    const { checkout_manadatory } = this.user;
    const request = this.user.p_service<CurrentPartyDetail>(
      'getcurrent_party_detail.php',
      pairs({ checkout_manadatory }),
    );
    const answer = await answerOf(this.user, request, () => {
      this.asked = false;
      return this.getcurrent_party();
    });
    if (!answer?.VISIT_DETAIL) return;
    const { PARTY } = answer.VISIT_DETAIL;
    const rows = PARTY ? (await this.parties.read()).rows.filter(row => isSameParty(row.PARTY, PARTY)) : [];
    this.user.selected_party = [...rows];
    await this.storage.set('CURRENT_PARTY_DETAIL', answer);
  }

  private async fromDevice(): Promise<void> {
    if (this.user.checkout_manadatory !== 'Y') return;
    const [queued, held] = await Promise.all([this.visits.queued(), this.visits.held()]);
    const open = [...queued, ...held].filter(row => !row.COUTDEVDT && !isOfDay(row['FOLLOWACTION' as 'PARTY']));
    this.user.selected_party = open.map(({ PARTY }) => ({ PARTY }));
  }
}
