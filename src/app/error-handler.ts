import { ErrorHandler, inject, Injectable } from '@angular/core';
import { StorageFailure } from '../session/storage';
import { UserService } from '../session/user/user.service';

const full = 'the storage of this device is full. Free some space and try again.';
const failed = 'this device could not store it. Please try again, or close the app and open it again.';

/** Nothing may be lost without a word: a refused write is told to the user, whoever wrote. */
@Injectable()
export class AppErrorHandler extends ErrorHandler {
  private readonly user = inject(UserService);

  override handleError(failure: unknown): void {
    const cause = (failure as { rejection?: unknown })?.rejection ?? failure;
    if (cause instanceof StorageFailure) {
      // Phones also lose the way to their storage, which a new start of the app finds again.
      const isFull = (cause.cause as Error | undefined)?.name === 'QuotaExceededError';
      this.user.errtoast(`Not saved: ${isFull ? full : failed}`, false);
    }
    super.handleError(failure);
  }
}
