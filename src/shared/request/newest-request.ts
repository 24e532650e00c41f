import { DestroyRef, inject, Injectable } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { Observable, Subscription } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { orEmpty } from './answer';

/** The page's one running request. A newer one takes its place, and the older answer no longer counts. */
@Injectable()
export class NewestRequest {
  private readonly user = inject(UserService);
  /** Of the page or dialog that provides this: on a new day it may ask while another one lies over it. */
  private readonly failures = inject(IonModalToken, { optional: true }) ? this.user.failures : this.user.pageFailures;
  private running?: Subscription;
  private repeat?: () => void;
  /** The answer is missing: a page must not take its absence for an empty one. */
  failed = false;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.running?.unsubscribe());
  }

  get waiting(): boolean {
    return this.running?.closed === false;
  }

  /** The network banner tells of a failure, unless the page does so in its own way, and offers to ask again. */
  ask<T>(answer: Observable<T>, show: (answer: T) => void, tell?: () => void): void {
    const { failures } = this;
    this.running?.unsubscribe();
    this.failed = false;
    this.user.forgetFailed(this.retry);
    this.repeat = () => this.ask(answer, show, tell);
    this.running = answer.subscribe({
      next: answer => show(orEmpty(answer)),
      error: () => {
        this.failed = true;
        this.user.missLoad(failures, this.retry, tell);
      },
    });
  }

  private readonly retry = (): void => this.repeat?.();
}
