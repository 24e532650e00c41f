import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../platform/form';
import { PartyRow, StatusReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';

/** What the company wants done about complaints, and the phone of who complained. */
@Injectable()
export class ComplaintRules {
  private readonly user = inject(UserService);

  /** "YES" where only the customer's code closes a complaint. */
  complaint_otp = 'NO';
  /** "YES" where the customer hears what becomes of it. */
  communication = 'YES';
  complainant_phno = '';

  private party = '';
  private asked?: Promise<void>;

  /** Asks ahead, while the user reads the task. */
  load(party: string): void {
    this.asked = this.ask();
    this.asked.catch(() => undefined);
    void this.findPhone(party);
  }

  /** Waits for the company's wishes, and asks once more where that failed. Without them no complaint may be touched. */
  async known(): Promise<boolean> {
    const asked = this.asked?.catch(() => this.ask());
    return (
      asked?.then(
        () => true,
        () => false,
      ) ?? true
    );
  }

  private async ask(): Promise<void> {
    const setting = (type: string) => firstValueFrom(this.user.get_gentfield(pairs({ type })));
    const [code, messages] = await Promise.all([setting('COMPLAINT_CLOSE_OTP'), setting('COMMUNICATION_Y_N')]);
    this.complaint_otp = code?.[0]?.NAME ?? this.complaint_otp;
    this.communication = messages?.[0]?.NAME ?? this.communication;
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
