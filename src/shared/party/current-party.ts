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

/** The parties of the open visits that were found; party pages leave other things in the same field. */
export function openParties({ selected_party: held }: UserService): PartyRow[] {
  return Array.isArray(held) ? (held as PartyRow[]).filter(({ PARTY }) => PARTY) : [];
}

/** The party of the open visit, with which the visit forms start where the company wants it. */
@Injectable()
export class CurrentParty {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly parties = inject(PartyMaster);
  private readonly visits = inject(OpenVisits);
  private readonly page = inject(DestroyRef);
  private asking = false;
  /** Somebody asked while an answer was on its way that may not know of the last visit. */
  private isOutdated = false;
  /** The next page has another party in hand: an answer that comes late must not take its place. */
  isHanded = false;

  /**
   * Hands back the visit with its sums, where there is one to ask for. `again` is the page's own way to ask, which shows
   * what comes.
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
    // Whoever has logged in meanwhile is at another party.
    if (!answer?.VISIT_DETAIL || owner !== this.storage.owner) return undefined;
    const { PARTY } = answer.VISIT_DETAIL;
    const { rows } = await this.parties.read();
    const row = PARTY ? partyNamed(rows, PARTY) : undefined;
    // Who may not see all parties may still be at another one. While the list is on its way, a bill would lack the rest.
    const isOther = !!PARTY && !row && (await this.storage.has('PARTYLIST'));
    if (!this.isHanded && !this.page.destroyed) this.user.selected_party = isOther ? [{ PARTY }] : row ? [row] : [];
    await this.storage.set('CURRENT_PARTY_DETAIL', answer);
    return answer;
  }

  private readonly repeat = (): unknown => this.getcurrent_party();

  /** Without a network the open visits are those that wait here, and those that were open when it was last there. */
  private async fromDevice(): Promise<undefined> {
    const queue = this.visits.queued();
    const [queued, held] = await Promise.all([queue, this.visits.held(queue)]);
    const open = [...held, ...queued].filter(row => !row.COUTDEVDT && !isOfDay(row['FOLLOWACTION']));
    const { rows } = await this.parties.read();
    this.user.selected_party = open.map(visit => partyOfVisit(rows, visit) ?? { PARTY: visit.PARTY });
    return undefined;
  }
}
