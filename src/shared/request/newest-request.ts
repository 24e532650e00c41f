import { DestroyRef, inject, Injectable } from '@angular/core';
import { Observable, Subscription } from 'rxjs';
import { UserService } from '../../session/user/user.service';

/** The page's one running request. A newer one takes its place, and the older answer no longer counts. */
@Injectable()
export class NewestRequest {
  private readonly user = inject(UserService);
  private running?: Subscription;
  /** Asks again for what didn't arrive: a page must not take its absence for an empty answer. */
  again?: () => void;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.running?.unsubscribe());
  }

  get waiting(): boolean {
    return this.running?.closed === false;
  }

  /** A failure raises the network banner, unless the page tells it in its own way. */
  ask<T>(answer: Observable<T>, show: (answer: T) => void, failed?: () => void): void {
    const again = (): void => this.ask(answer, show, failed);
    const tell = failed ?? (() => this.user.internetchecker(again));
    this.running?.unsubscribe();
    this.again = undefined;
    this.running = answer.subscribe({
      next: show,
      error: () => {
        this.again = again;
        tell();
      },
    });
  }
}
