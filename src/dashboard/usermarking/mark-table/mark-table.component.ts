import { Component, inject, input } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { firstValueFrom } from 'rxjs';
import { onlyTime, two } from '../../../platform/dates';
import { pairs } from '../../../platform/form';
import { tenDigits } from '../../../platform/phone';
import { MarkedUserRow } from '../../../session/rows/dashboard';
import { UserService } from '../../../session/user/user.service';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { WhatsappNotice } from '../../../shared/task/notices';

/** 05-03-2026 at 02:05:09, with the hours of a twelve-hour clock */
function sentAt(now: Date): string {
  const time = onlyTime(now).replace(/^\d+/, two(now.getHours() % 12 || 12));
  return `${two(now.getDate())}-${two(now.getMonth() + 1)}-${now.getFullYear()} at ${time}`;
}

/** Converts a phone number that the user has typed. Stored ones stay as they are, even "+91 98162 01037". */
function typedPhone(text: string): number | null {
  const digits = tenDigits(text);
  return digits ? Number(digits) : null;
}

/** Lets administrators choose who is a sub-admin, and where each user gets notices. */
@Component({
  selector: 'app-mark-table',
  imports: [FormsModule, IconButtonComponent],
  templateUrl: './mark-table.component.html',
  styleUrl: './mark-table.component.scss',
})
export class MarkTableComponent {
  protected readonly user = inject(UserService);
  readonly rows = input.required<MarkedUserRow[]>();
  protected readonly typedPhone = typedPhone;

  protected canLead({ AGENT_DEALER }: MarkedUserRow): boolean {
    return ['SUBADMIN', 'AGENT'].includes(AGENT_DEALER ?? '');
  }

  protected async sendTelegram({ TELE_ID }: MarkedUserRow): Promise<void> {
    const text = encodeURIComponent(`Test Message sent on${sentAt(new Date())}`);
    try {
      const answer = (await firstValueFrom(this.user.sendtelegram(text, `${TELE_ID}`))) as { ok?: boolean } | null;
      this.user.showtoast(answer?.ok ? 'Send Successfully' : 'Unable to Send Telegram.');
    } catch (failure) {
      const { message } = failure as Error;
      this.user.showtoast(message || 'Unable to Send Telegram. Please Check Internet Connection');
    }
  }

  protected async sendWhatsapp({ USR, PRODCONS }: MarkedUserRow): Promise<void> {
    const PHONE = (PRODCONS ?? '').trim();
    if (!PHONE) return this.user.showtoast(`Enter Phone Number for ${USR}`);
    const notice: WhatsappNotice = { NAME: USR ?? '', PHONE, MSG: `Test message sent on ${sentAt(new Date())}` };
    const request = this.user.p_service('task_wmsg.php', pairs({ arr: JSON.stringify([notice]) }));
    await firstValueFrom(request).then(
      () => this.user.showtoast('Send Successfully'),
      () => this.user.internetchecker(),
    );
  }
}
