import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, Subscription, switchMap } from 'rxjs';
import { Fields, pairs } from '../../platform/form';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { noPicture, picturesOf, userPictures } from '../../shared/photo/user-picture';
import { TaskMode } from '../hour-task';

/** What the page shows: which tasks, and how their one request stands. */
@Injectable()
export class TaskView {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);

  selectedFilter: 'DAY' | 'ALL' = this.user.filter_to === 'ALL' ? 'ALL' : 'DAY';
  mode = (this.user.mode || 'MY TASK') as TaskMode;
  /** The minute's refresh is paused. */
  stopRefresh = false;
  refreshing = false;
  /** When the rows on screen were asked for. */
  refreshedAt?: Date;
  pictures = new Map<string, string>();

  private wanted = '';
  private shown = '';
  private request?: Subscription;
  /** What Retry runs for the rows that didn't come. */
  private again?: () => void;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.request?.unsubscribe());
    // After a first login they often arrive later than the tasks.
    this.storage.written
      .pipe(
        filter(({ key }) => key === 'userImages'),
        takeUntilDestroyed(),
      )
      .subscribe(({ value }) => (this.pictures = picturesOf(value)));
  }

  /** Whether the rows at hand are those of the chosen view and day. */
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
   * Asks for the view's rows. What was asked before no longer counts, whichever view it was for. A refresh that comes by
   * itself fails silently and leaves the rows as they are.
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

  /** Other failures, such as a page that didn't open, keep their Retry. */
  private forgetFailure(): void {
    if (this.again) this.user.forgetFailed(this.again);
    this.again = undefined;
  }
}
