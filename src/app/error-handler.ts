import { ErrorHandler, inject, Injectable } from '@angular/core';
import { StorageFailure } from '../session/storage';
import { UserService } from '../session/user/user.service';

/** Nothing may be lost without a word: a refused write is told to the user, whoever wrote. */
@Injectable()
export class AppErrorHandler extends ErrorHandler {
  private readonly user = inject(UserService);

  override handleError(failure: unknown): void {
    const cause = (failure as { rejection?: unknown })?.rejection ?? failure;
    if (cause instanceof StorageFailure) {
      this.user.errtoast('Not saved: the storage of this device is full. Free some space and try again.', false);
    }
    super.handleError(failure);
  }
}
