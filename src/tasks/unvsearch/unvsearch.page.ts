import { Component, ElementRef, inject, OnDestroy, signal } from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { map, Observable, of, Subscription, switchMap, timer } from 'rxjs';
import { pairs } from '../../platform/form';
import { StatusReply, VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { LoadingComponent } from '../../shared/loading/loading.component';
import { MarkDirective } from '../../shared/table/mark.directive';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { Pickers } from '../../shared/picker/pickers.service';
import { RowKeysDirective } from '../../shared/table/row-keys.directive';
import { hasTableRoom } from '../../shared/table/table-room';
import { SearchFieldComponent } from '../../shared/search-field/search-field.component';

/** Milliseconds without a keystroke before the search starts. */
const doneTypingInterval = 1000;

/** Finds tasks of any date by part of their text or project name, and opens them for editing. */
@Component({
  selector: 'app-unvsearch',
  templateUrl: './unvsearch.page.html',
  styleUrl: './unvsearch.page.scss',
  imports: [
    BarComponent,
    IconButtonComponent,
    IconComponent,
    IonContent,
    LoadingComponent,
    MarkDirective,
    MoreRowsComponent,
    RowKeysDirective,
    SearchFieldComponent,
  ],
})
export class UnvsearchPage implements ViewDidEnter, OnDestroy {
  protected readonly user = inject(UserService);
  protected readonly hasTableRoom = hasTableRoom;
  private readonly pickers = inject(Pickers);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly srchTerm = signal('');
  protected readonly gridData = signal<VisitRow[]>([]);
  /** The search text that the rows on screen belong to. */
  protected readonly foundBy = signal('');
  /** Whether the results for a new search text are still loading. */
  protected readonly waiting = signal(false);
  protected readonly failed = signal(false);
  protected readonly pages = pagesOf(this.gridData, this.foundBy);
  /** The current search, from the last keystroke until its response. */
  private search?: Subscription;

  ionViewDidEnter(): void {
    if (!this.srchTerm()) setTimeout(() => this.element.querySelector<HTMLElement>('input')?.focus(), 100);
  }

  ngOnDestroy(): void {
    this.search?.unsubscribe();
  }

  /** Searches after typing has paused, and cancels the previous search. */
  protected filter_task(text: string, wait = doneTypingInterval): void {
    this.srchTerm.set(text);
    this.search?.unsubscribe();
    this.failed.set(false);
    if (!this.gridData().length) this.waiting.set(text.trim() !== '');
    this.search = timer(wait)
      .pipe(switchMap(() => this.find(text)))
      .subscribe({
        next: rows => this.show(text, rows),
        error: () => {
          this.show(text, []);
          this.failed.set(true);
          void this.user.showAlert('Error', 'An error occurred while fetching data');
        },
      });
  }

  protected again(): void {
    this.filter_task(this.srchTerm(), 0);
  }

  private find(search: string): Observable<VisitRow[]> {
    if (!search.trim()) return of([]);
    this.waiting.set(search !== this.foundBy());
    const { varUsr, varComp, agent_dealer } = this.user;
    const own = pairs({ LLUSR: varUsr, COMPNM: varComp, search, agent_dealer, usr: varUsr });
    return this.user
      .p_service<(StatusReply & { DATA?: VisitRow[] }) | null>('unvSearch_new.php', own)
      .pipe(map(answer => (answer?.STATUS === 'success' ? (answer.DATA ?? []) : [])));
  }

  private show(text: string, rows: VisitRow[]): void {
    this.waiting.set(false);
    this.foundBy.set(text);
    this.gridData.set(rows);
  }

  protected clear(): void {
    this.search?.unsubscribe();
    this.failed.set(false);
    this.srchTerm.set('');
    this.show('', []);
  }

  protected async modifyTask(task_list: VisitRow): Promise<void> {
    const changed = await this.pickers.task({ task_list, called_from: 'TASK_STATUS' });
    if (changed) this.filter_task(this.srchTerm());
  }
}
