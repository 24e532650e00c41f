import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../platform/form';
import { UserService } from '../../session/user/user.service';

/** The company's settings for complaints. */
@Injectable()
export class ComplaintSettings {
  protected readonly user = inject(UserService);

  /** "YES" if a complaint can be closed only with the customer's code. */
  complaint_otp = 'NO';
  /** "YES" if the customer gets messages about the complaint. */
  communication = 'YES';

  private asked?: Promise<void>;

  /** Loads the settings in advance, while the user reads the task. */
  askAhead(): void {
    this.asked = this.ask();
    this.asked.catch(() => undefined);
  }

  /**
   * Waits for the settings, and loads them again if that failed. Returns false if they are still missing: then no
   * complaint may be changed.
   */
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
