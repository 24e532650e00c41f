import { Directive, inject, Input } from '@angular/core';
import { firstValueFrom, Observable } from 'rxjs';
import { AnyRow, SaveReply, StatusReply } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { UserService } from '../../session/user/user.service';
import { hearRefusal } from '../request/answer';

/** What openers pass with the popover itself. The rest of a panel's hand-over stands in `UserService`. */
@Directive()
export abstract class PanelInputs {
  /** The kit's frame around the panel, set by the kit. */
  popover?: HTMLIonPopoverElement;
  @Input() OTPTOMATCH?: string | number;
  @Input() fd_fdt?: string;
  @Input() td_tdt?: string;
  @Input() fd_user?: string;
  @Input() user_list?: AnyRow[];
  @Input() TASK_MODE?: string;
  @Input() TASK_INSTANCE?: string;
}

/** What every panel can do: close with a result, and send one request at a time. */
@Directive({ host: { '[inert]': 'busy' } })
export abstract class Panel<Result = void> {
  protected readonly user = inject(UserService);
  private readonly opened = inject(PanelInputs);
  /** The panel rests, from the press of its Save until the answer, and for good once it closes. */
  protected busy = false;
  protected readonly key = new SaveKey();

  /** Openers take a closing without a result as a cancel. */
  protected close(result?: Result): void {
    this.busy = true;
    // This popover and no other: the user may have left it while its request ran.
    void this.opened.popover?.dismiss(result);
  }

  /** The answer, or nothing when the call failed, which the user is told. */
  protected async send<T>(request: Observable<T>, failure?: string): Promise<T | undefined> {
    if (this.busy) return undefined;
    this.busy = true;
    try {
      const answer = await firstValueFrom(request);
      if (answer) hearRefusal(this.user, answer);
      return answer;
    } catch {
      this.user.showtoast(failure ?? unreachable());
      return undefined;
    } finally {
      this.busy = false;
    }
  }

  /**
   * Sends a form, shows what the service says to it, and closes with the result once the service took it. `keep` stores
   * on the device what the opener will look for there; a full one doesn't hold the panel open.
   */
  protected async save(
    request: Observable<SaveReply & StatusReply>,
    result: Result,
    keep?: () => Promise<unknown>,
  ): Promise<void> {
    const answer = await this.send(request);
    const status = answer?.status ?? answer?.STATUS;
    if (!status) return;
    const isSaved = status === 'success';
    this.busy = isSaved;
    if (isSaved) await keep?.().catch(() => undefined);
    this.user.showtoast(answer?.message ?? answer?.MESSAGE ?? '');
    if (isSaved) this.close(result);
  }
}

const unreachable = (): string =>
  navigator.onLine ? 'Please Try again later' : 'Please check your internet connection.';
