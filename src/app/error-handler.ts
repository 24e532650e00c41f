import { ErrorHandler, inject, Injectable } from '@angular/core';
import { StorageFailure } from '../session/storage';
import { UserService } from '../session/user/user.service';

const full = 'the storage of this device is full. Free some space and try again.';
const failed = 'this device could not store it. Please try again, or close the app and open it again.';

/** Tells the user whenever the device couldn't store something, so that no data is lost unnoticed. */
@Injectable()
export class AppErrorHandler extends ErrorHandler {
  private readonly user = inject(UserService);

  override handleError(failure: unknown): void {
    const cause = (failure as { rejection?: unknown })?.rejection ?? failure;
    if (cause instanceof StorageFailure) {
      // The storage may be full. Or the phone has lost the connection to it, which a restart of the app repairs.
      const isFull = (cause.cause as Error | undefined)?.name === 'QuotaExceededError';
      this.user.errtoast(`Not saved: ${isFull ? full : failed}`, false);
    }
    super.handleError(failure);
  }
}
