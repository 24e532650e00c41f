import { Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../platform/form';
import { PartyRow, StatusReply } from '../../session/rows';
import { codeEntered } from './closing-questions';
import { ComplaintSettings } from './complaint-settings';
import { prefixOf } from './task-number';

interface Complaint {
  party: string;
  calltype: string;
  complaint_no: string;
}

/** A complaint has a customer who hears of it and may have to agree to its end. */
export const isComplaint = ({ calltype, complaint_no }: Omit<Complaint, 'party'>): boolean =>
  calltype === 'Complaint' || prefixOf(complaint_no) === 'COM';

/** What the company wants done about complaints, and the phone of who complained. */
@Injectable()
export class ComplaintRules extends ComplaintSettings {
  complainant_phno = '';
  private party = '';
  /** What was entered, by the complaint's number. */
  private readonly codes = new Map<string, string>();

  load(party: string): void {
    this.askAhead();
    void this.findPhone(party);
  }

  /** Whether it was answered. */
  async findPhone(party: string): Promise<boolean> {
    this.setPhone(party);
    const request = this.user.p_service<StatusReply & { DATA?: PartyRow[] }>('complainant_phno.php', pairs({ party }));
    const answer = await firstValueFrom(request).catch(() => undefined);
    // The user may have picked another party meanwhile.
    if (!answer || party !== this.party) return false;
    if (answer.STATUS === 'success') this.complainant_phno = answer.DATA?.[0]?.PHONE ?? '';
    else await this.user.showAlert('error', 'Some Error Occurs');
    return true;
  }

  private knowsPhone = async (party: string): Promise<boolean> =>
    (party === this.party && !!this.complainant_phno) || this.findPhone(party);

  /** The phone of a party, asked for where another one's is held. */
  async phoneOf(party: string): Promise<string> {
    await this.knowsPhone(party);
    return this.complainant_phno;
  }

  /**
   * The code by which the customer agrees to the end of a complaint, for the request that closes it: empty where none is
   * wanted, nothing where he doesn't agree. Once entered it counts as long as the form is open.
   */
  async closingCode(complaint: Complaint, again?: () => unknown): Promise<string | undefined> {
    const { party, complaint_no } = complaint;
    // In projects a number begins with the short name of its project, which may be "COM".
    if (!isComplaint(complaint) || this.user.app_type === 'PROJECT') return '';
    const isKnown = await this.user.whileSaving(this.known());
    if (isKnown && this.complaint_otp !== 'YES') return '';
    if (!isKnown || !(await this.user.whileSaving(this.knowsPhone(party)))) {
      this.user.internetchecker(again, 'ACTION');
      return undefined;
    }
    const asked = { phone: this.complainant_phno, complaint_no };
    const code = this.codes.get(complaint_no) ?? (await codeEntered(this.user, asked, { again }));
    if (code) this.codes.set(complaint_no, code);
    return code;
  }

  setPhone(party: string, phone?: string | null): void {
    this.party = party;
    this.complainant_phno = phone ?? '';
  }
}
