import { Component, DestroyRef, inject, signal } from '@angular/core';
import { Subscription } from 'rxjs';
import { filled } from '../../../platform/form';
import { VisitRow } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { MarkDirective } from '../../../shared/table/mark.directive';
import { openAnalysis } from '../../../shared/report/open-analysis';
import { SearchFieldComponent } from '../../../shared/search-field/search-field.component';

/** Finds parties and complaints while the user types. */
@Component({
  selector: 'app-dashboard-search',
  imports: [MarkDirective, SearchFieldComponent],
  templateUrl: './search.component.html',
  styleUrl: './search.component.scss',
})
export class SearchComponent {
  protected readonly user = inject(UserService);

  protected term = '';
  protected readonly searchList = signal<VisitRow[] | undefined>(undefined);
  private subscription?: Subscription;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.subscription?.unsubscribe());
  }

  protected searchhere(term: string): void {
    this.term = term;
    this.subscription?.unsubscribe();
    if (!term.trim()) return;
    const { app_type, feedback_allowed } = this.user;
    const text = filled({ searchterm: term, app_type, feedback_allowed });
    this.subscription = this.user.p_service<VisitRow[]>('u_search.php', text).subscribe({
      next: rows => this.searchList.set(rows ?? []),
      error: () => undefined,
    });
  }

  protected showdetail(row: VisitRow): void {
    // The number contains the user's name, as in COM-RAVI-12.
    const usr = row.COMPLAINT_NO?.split('-')[1] ?? row.USR ?? '';
    openAnalysis(this.user, { rows: [row], usr, back: 'DASHBOARD' });
  }
}
