import { DestroyRef, inject, Injectable } from '@angular/core';
import { Observable, Subscription } from 'rxjs';
import { UserService } from '../session/user/user.service';

/** The page's one running request. A newer one takes its place, and the older answer no longer counts. */
@Injectable()
export class NewestRequest {
  private readonly user = inject(UserService);
  private running?: Subscription;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.running?.unsubscribe());
  }

  get waiting(): boolean {
    return this.running?.closed === false;
  }

  /** A failure raises the network banner, unless the page tells it in its own way. */
  ask<T>(
    answer: Observable<T>,
    show: (answer: T) => void,
    failed: () => void = () => this.user.internetchecker(() => this.ask(answer, show)),
  ): void {
    this.running?.unsubscribe();
    this.running = answer.subscribe({ next: show, error: failed });
  }
}
