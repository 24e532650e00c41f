import { DestroyRef, inject, Injectable } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { Observable, Subscription } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { orEmpty } from './answer';

/** Runs one request at a time for a page. A newer one cancels the one before. */
@Injectable()
export class NewestRequest {
  private readonly user = inject(UserService);
  /**
   * Failures belong to the page or dialog that provides this service. The page may ask while a dialog lies over it, for
   * example when a new day begins.
   */
  private readonly failures = inject(IonModalToken, { optional: true }) ? this.user.failures : this.user.pageFailures;
  private running?: Subscription;
  private repeat?: () => void;
  /** The request failed, so the page must not show its empty list as the answer. */
  failed = false;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.running?.unsubscribe());
  }

  get waiting(): boolean {
    return this.running?.closed === false;
  }

  /**
   * Sends the request. After a failure, the network banner offers to repeat it; with `tell`, the page reports it in its
   * own way.
   */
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
