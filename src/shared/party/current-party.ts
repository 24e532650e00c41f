import { DestroyRef, inject, Injectable } from '@angular/core';
import { filled } from '../../platform/form';
import { PartyMaster } from '../../session/party-master';
import { PartyRow } from '../../session/rows';
import { CurrentPartyDetail } from '../../session/rows/attendance';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../request/answer';
import { isOfDay } from '../attendance/base-party';
import { partyNamed, partyOfVisit } from './find-party';
import { OpenVisits } from '../visit/open-visits.service';

/** The parties of the open visits in `selected_party`. Skips the other things that party pages store in this field. */
export function openParties({ selected_party: held }: UserService): PartyRow[] {
  return Array.isArray(held) ? (held as PartyRow[]).filter(({ PARTY }) => PARTY) : [];
}

/** Finds the party of the open visit. The visit forms start with it if the company wants that. */
@Injectable()
export class CurrentParty {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly parties = inject(PartyMaster);
  private readonly visits = inject(OpenVisits);
  private readonly page = inject(DestroyRef);
  private asking = false;
  /** Set if another request came while one was running, whose response may not include the last visit. */
  private isOutdated = false;
  /** Set while the next page gets another party, which a late response must not replace. */
  isHanded = false;

  /**
   * Sets `user.selected_party` to the party of the open visit, if the company uses this. For users who work online, it
   * returns the visit with its totals. `again` is for Retry: the page's own method, which also shows the result.
   */
  async getcurrent_party(again: () => unknown = this.repeat): Promise<CurrentPartyDetail | undefined> {
    const { checkout_manadatory, current_party, live_offline } = this.user;
    if (checkout_manadatory !== 'Y' && current_party !== 'Y') return undefined;
    if (live_offline !== 'LIVE') return this.fromDevice();
    if (this.asking) {
      this.isOutdated = true;
      return undefined;
    }
    this.asking = true;
    this.isOutdated = false;
    const { owner } = this.storage;
    const request = this.user.p_service<CurrentPartyDetail>(
      'getcurrent_party_detail.php',
      filled({ checkout_manadatory }),
    );
    const answer = await answerOf(this.user, request, again);
    this.asking = false;
    if (this.isOutdated) return this.getcurrent_party(again);
    // Another user may have logged in meanwhile, whose open visit is a different one.
    if (!answer?.VISIT_DETAIL || owner !== this.storage.owner) return undefined;
    const { PARTY } = answer.VISIT_DETAIL;
    const { rows } = await this.parties.read();
    const row = PARTY ? partyNamed(rows, PARTY) : undefined;
    // The user may be at a party that isn't in their list: then its name will do. While the list is still loading, no
    // party is set, since a bill would lack all but the name.
    const isOther = !!PARTY && !row && (await this.storage.has('PARTYLIST'));
    if (!this.isHanded && !this.page.destroyed) this.user.selected_party = isOther ? [{ PARTY }] : row ? [row] : [];
    await this.storage.set('CURRENT_PARTY_DETAIL', answer);
    return answer;
  }

  private readonly repeat = (): unknown => this.getcurrent_party();

  /** An offline user's open visits: those that wait on this device, and those that were open at the last download. */
  private async fromDevice(): Promise<undefined> {
    const queue = this.visits.queued();
    const [queued, held] = await Promise.all([queue, this.visits.held(queue)]);
    const open = [...held, ...queued].filter(row => !row.COUTDEVDT && !isOfDay(row['FOLLOWACTION']));
    const { rows } = await this.parties.read();
    this.user.selected_party = open.map(visit => partyOfVisit(rows, visit) ?? { PARTY: visit.PARTY });
    return undefined;
  }
}
