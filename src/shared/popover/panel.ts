import { Directive, inject, Input } from '@angular/core';
import { firstValueFrom, Observable } from 'rxjs';
import { AnyRow, SaveReply, StatusReply } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { UserService } from '../../session/user/user.service';
import { hearRefusal } from '../request/answer';

/** The inputs that openers pass to the popover. Panels read everything else from the shared fields of `UserService`. */
@Directive()
export abstract class PanelInputs {
  /** The popover element around the panel, set by Ionic. */
  popover?: HTMLIonPopoverElement;
  @Input() OTPTOMATCH?: string | number;
  @Input() fd_fdt?: string;
  @Input() td_tdt?: string;
  @Input() fd_user?: string;
  @Input() user_list?: AnyRow[];
  @Input() TASK_MODE?: string;
  @Input() TASK_INSTANCE?: string;
}

/** Base class of all panels: closes with a result, and sends one request at a time. */
@Directive({ host: { '[inert]': 'busy' } })
export abstract class Panel<Result = void> {
  protected readonly user = inject(UserService);
  private readonly opened = inject(PanelInputs);
  /** Whether the panel is inert: while a request runs, and once it has begun to close. */
  protected busy = false;
  protected readonly key = new SaveKey();

  /** Closes the panel. Openers treat a missing result as Cancel. */
  protected close(result?: Result): void {
    this.busy = true;
    // Closes exactly this popover: while its request ran, the user may have left it and opened another.
    void this.opened.popover?.dismiss(result);
  }

  /** Returns the answer, or undefined after a failure, about which it tells the user. */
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
   * Sends a form and shows the server's message. If the form was saved, closes with `result`. Before that, `keep`
   * stores on the device what the opener will read there; if the device is full, the panel closes all the same.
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
