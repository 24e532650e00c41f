import { inject, Injectable, OnDestroy } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { filled, pairs } from '../../platform/form';
import { dialled } from '../../platform/phone';
import { StatusReply } from '../../session/rows/common';
import { CallLogRow } from '../../session/rows/visits';
import { UserService } from '../../session/user/user.service';

const pause = 20_000;

/** Polls the user's call log while the check-in form is shown, rings for new calls, and can call a number back. */
@Injectable()
export class LeadBell implements OnDestroy {
  private readonly user = inject(UserService);
  private next?: ReturnType<typeof setTimeout>;
  private stopped = true;

  leaddata: CallLogRow[] = [];
  /** The bell icon swings for some seconds after a new call. */
  ringing = false;

  start(): void {
    if (this.user.lead_bell !== 'Y' || !this.stopped) return;
    this.stopped = false;
    void this.call_service();
  }

  stop(): void {
    this.stopped = true;
    clearTimeout(this.next);
  }

  ngOnDestroy(): void {
    this.stop();
  }

  /** Loads the call log, and again after a pause, also if a request failed. An empty log ends the polling. */
  private async call_service(): Promise<void> {
    const request = this.user.p_service<StatusReply & { DATA?: CallLogRow[] | null }>(
      'saveLeadDet.php',
      filled({ mode: 'LIST' }),
    );
    const answer = await firstValueFrom(request).catch(() => undefined);
    if (this.stopped) return;
    const { STATUS, DATA } = answer ?? {};
    if (STATUS === 'success') {
      if (DATA && DATA.length > Number(this.user.service_count)) this.play_bell();
      if (DATA !== undefined) this.leaddata = DATA ?? [];
    }
    // Keep the count if the server refuses without a list, or the bell would ring again for the same calls.
    if (DATA || (DATA === null && STATUS === 'success')) this.user.service_count = String(DATA?.length ?? 0);
    if (STATUS === 'success' && !DATA?.length) return;
    this.next = setTimeout(() => void this.call_service(), pause);
  }

  /** Asks the telephone service to call this number from the user's phone. */
  call(phone: string): void {
    this.user.servicecall(pairs({ custNo: dialled(phone) }), this.user.callUrl).subscribe({ error: () => undefined });
  }

  private play_bell(): void {
    this.ringing = true;
    setTimeout(() => (this.ringing = false), 5000);
    // Browsers play no sound until the user has touched the page.
    void new Audio('assets/audio/click.mp3').play().catch(() => undefined);
  }
}
