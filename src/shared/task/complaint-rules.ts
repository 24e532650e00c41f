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

/** Whether a record is a complaint. Its customer gets messages, and may have to agree before it is closed. */
export const isComplaint = ({ calltype, complaint_no }: Omit<Complaint, 'party'>): boolean =>
  calltype === 'Complaint' || prefixOf(complaint_no) === 'COM';

/** The company's rules for complaints, and the complainant's phone number. */
@Injectable()
export class ComplaintRules extends ComplaintSettings {
  complainant_phno = '';
  private party = '';
  /** The codes that were entered, by complaint number. */
  private readonly codes = new Map<string, string>();

  load(party: string): void {
    this.askAhead();
    void this.findPhone(party);
  }

  /** Loads the party's phone number. Returns whether the server has answered for this party. */
  async findPhone(party: string): Promise<boolean> {
    this.setPhone(party);
    const request = this.user.p_service<StatusReply & { DATA?: PartyRow[] }>('complainant_phno.php', pairs({ party }));
    const answer = await firstValueFrom(request).catch(() => undefined);
    // The user may have picked another party while this request ran.
    if (!answer || party !== this.party) return false;
    if (answer.STATUS === 'success') this.complainant_phno = answer.DATA?.[0]?.PHONE ?? '';
    else await this.user.showAlert('error', 'Some Error Occurs');
    return true;
  }

  private knowsPhone = async (party: string): Promise<boolean> =>
    (party === this.party && !!this.complainant_phno) || this.findPhone(party);

  /** Returns the party's phone number, and loads it first if it isn't known yet. */
  async phoneOf(party: string): Promise<string> {
    await this.knowsPhone(party);
    return this.complainant_phno;
  }

  /**
   * Returns the code with which the customer agrees that a complaint is closed, for the request that closes it. It is
   * empty if none is needed, and undefined if it wasn't entered. An entered code stays valid while the form is open.
   */
  async closingCode(complaint: Complaint, again?: () => unknown): Promise<string | undefined> {
    const { party, complaint_no } = complaint;
    // In projects, numbers begin with the project's short name, which may be "COM", too.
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
