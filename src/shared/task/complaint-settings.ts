import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../platform/form';
import { UserService } from '../../session/user/user.service';

/** What the company wants done about complaints. */
@Injectable()
export class ComplaintSettings {
  protected readonly user = inject(UserService);

  /** "YES" where only the customer's code closes a complaint. */
  complaint_otp = 'NO';
  /** "YES" where the customer hears what becomes of it. */
  communication = 'YES';

  private asked?: Promise<void>;

  /** Asks ahead, while the user reads the task. */
  askAhead(): void {
    this.asked = this.ask();
    this.asked.catch(() => undefined);
  }

  /** Waits for the company's wishes, and asks once more where that failed. Without them no complaint may be touched. */
  known(): Promise<boolean> {
    this.asked = this.asked?.catch(() => this.ask()) ?? this.ask();
    return this.asked.then(
      () => true,
      () => false,
    );
  }

  private async ask(): Promise<void> {
    const setting = (type: string) => firstValueFrom(this.user.get_gentfield(pairs({ type })));
    const [code, messages] = await Promise.all([setting('COMPLAINT_CLOSE_OTP'), setting('COMMUNICATION_Y_N')]);
    this.complaint_otp = code?.[0]?.NAME ?? this.complaint_otp;
    this.communication = messages?.[0]?.NAME ?? this.communication;
  }
}
