import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, Subscription, switchMap } from 'rxjs';
import { Fields, pairs } from '../../platform/form';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { noPicture, picturesOf, userPictures } from '../../shared/photo/user-picture';
import { TaskMode } from '../hour-task';

/** The page's choice of tasks, and the state of the request that loads them. */
@Injectable()
export class TaskView {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);

  selectedFilter: 'DAY' | 'ALL' = this.user.filter_to === 'ALL' ? 'ALL' : 'DAY';
  mode = (this.user.mode || 'MY TASK') as TaskMode;
  /** Pauses the automatic refresh, which runs every minute. */
  stopRefresh = false;
  refreshing = false;
  /** When the rows on screen were requested. */
  refreshedAt?: Date;
  pictures = new Map<string, string>();

  private wanted = '';
  private shown = '';
  private request?: Subscription;
  /** The Retry of the last failed request, as long as it is offered. */
  private again?: () => void;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.request?.unsubscribe());
    // After a first login the users' pictures often arrive later than the tasks.
    this.storage.written
      .pipe(
        filter(({ key }) => key === 'userImages'),
        takeUntilDestroyed(),
      )
      .subscribe(({ value }) => (this.pictures = picturesOf(value)));
  }

  /** Whether the loaded rows belong to the chosen view and day. */
  get loaded(): boolean {
    return this.shown === this.wanted;
  }

  get imgpath(): string {
    return this.pictures.get(this.user.varUsr) ?? noPicture;
  }

  async readPictures(): Promise<void> {
    this.pictures = await userPictures(this.storage);
  }

  /**
   * Loads the rows of the view, and cancels any earlier request. If an automatic refresh (`byItself`) fails, the rows
   * on screen stay and no error is shown.
   */
  load<T extends object>(script: string, own: Fields, show: (answer: Partial<T>) => void, byItself = false): void {
    this.user.filter_to = this.selectedFilter;
    this.user.mode = this.mode;
    const asked = new Date();
    this.wanted = script + pairs(own);
    this.refreshing = true;
    this.request?.unsubscribe();
    this.request = this.user
      .p_service<T | null>(script, pairs(own))
      .pipe(switchMap(async answer => (await this.readPictures(), answer)))
      .subscribe({
        next: answer => {
          this.refreshing = false;
          this.refreshedAt = asked;
          this.shown = this.wanted;
          this.forgetFailure();
          show(answer ?? {});
        },
        error: () => {
          this.refreshing = false;
          if (byItself) return;
          this.forgetFailure();
          this.again = () => this.load(script, own, show);
          this.user.internetchecker(this.again);
        },
      });
  }

  /**
   * Removes only this view's own failure from the banner. Others, such as a page that didn't open, keep their Retry.
   */
  private forgetFailure(): void {
    if (this.again) this.user.forgetFailed(this.again);
    this.again = undefined;
  }
}
