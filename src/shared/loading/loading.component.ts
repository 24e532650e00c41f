import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { UserService } from '../../session/user/user.service';
import { PageStripComponent, StripEntry } from '../bottom-bar/page-strip.component';
import { PageCodes, pageOf } from './page-codes.service';

const buttons: Omit<StripEntry, 'current'>[] = [
  { code: 'home', name: 'Home', title: 'Task Dashboard', icon: 'home-outline' },
  { code: 'cparty', name: 'Parties', title: 'Project/Dept', icon: 'business-outline' },
  { code: 'ANALYSIS', name: 'Analysis', title: 'Analysis + CC', icon: 'pie-chart-outline' },
  { code: 'followup', name: 'Followup', title: 'Followup', icon: 'calendar-outline' },
  { code: 'task_sts', name: 'Status', title: 'Task Status + Performance', icon: 'checkbox-outline' },
  { code: 'vstrep', name: 'Report', title: 'Task Report', icon: 'document-text-outline' },
  { code: 'unvsearch', name: 'Search', title: 'Universal Search', icon: 'search-outline' },
];

/** Navigation between the main task pages. It is the last element of a page, beside or below the content. */
@Component({
  selector: 'app-loading',
  imports: [PageStripComponent],
  template: `<app-page-strip [entries]="entries()" (chosen)="callpg($event)" />`,
})
export class LoadingComponent {
  private readonly user = inject(UserService);
  private readonly router = inject(Router);
  private readonly codes = inject(PageCodes);

  protected entries(): StripEntry[] {
    const [here] = this.router.url.slice(1).split(/[?#]/);
    return buttons.map(button => ({ ...button, current: pageOf(button.code, this.user) === here }));
  }

  callpg(code: string): void {
    void this.codes.callpg(code);
  }
}
