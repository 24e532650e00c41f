import { Component, DestroyRef, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Subscription } from 'rxjs';
import { filled } from '../../../platform/form';
import { VisitRow } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { MarkDirective } from '../../../shared/mark.directive';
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
  private readonly nav = inject(NavController);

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
    const { user } = this;
    // COM-RAVI-12: the user stands in the middle.
    if (row.COMPLAINT_NO) user.partyusr = row.COMPLAINT_NO.split('-')[1] ?? '';
    Object.assign(user, { partyBack: 'DASHBOARD', partydata: [row], partytype: 'VPDASH' });
    void this.nav.navigateForward('/partylist');
  }
}
