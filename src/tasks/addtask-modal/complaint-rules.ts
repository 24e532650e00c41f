import { Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../platform/form';
import { PartyRow, StatusReply } from '../../session/rows';
import { ComplaintSettings } from '../../shared/task/complaint-settings';

/** What the company wants done about complaints, and the phone of who complained. */
@Injectable()
export class ComplaintRules extends ComplaintSettings {
  complainant_phno = '';
  private party = '';

  load(party: string): void {
    this.askAhead();
    void this.findPhone(party);
  }

  async findPhone(party: string): Promise<void> {
    this.setPhone(party);
    const request = this.user.p_service<StatusReply & { DATA?: PartyRow[] }>('complainant_phno.php', pairs({ party }));
    const answer = await firstValueFrom(request).catch(() => undefined);
    // The user may have picked another party meanwhile.
    if (!answer || party !== this.party) return;
    if (answer.STATUS === 'success') this.complainant_phno = answer.DATA?.[0]?.PHONE ?? '';
    else await this.user.showAlert('error', 'Some Error Occurs');
  }

  /** The phone of a party, asked for where another one's is held. */
  async phoneOf(party: string): Promise<string> {
    if (party !== this.party || !this.complainant_phno) await this.findPhone(party);
    return this.complainant_phno;
  }

  setPhone(party: string, phone?: string | null): void {
    this.party = party;
    this.complainant_phno = phone ?? '';
  }
}
