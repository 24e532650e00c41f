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

  ask<T>(answer: Observable<T>, show: (answer: T) => void): void {
    this.running?.unsubscribe();
    this.running = answer.subscribe({
      next: show,
      error: () => this.user.internetchecker(() => this.ask(answer, show)),
    });
  }
}
