import { Component, inject } from '@angular/core';
import { UserService } from '../../session/user/user.service';
import { PageStripComponent, StripEntry } from './page-strip.component';

const buttons: Omit<StripEntry, 'current'>[] = [
  { code: 'dashboard', name: 'Dashboard', title: 'Dashboard', icon: 'grid-outline' },
  { code: 'followup', name: 'Followup', title: 'Followup', icon: 'calendar-outline' },
  { code: 'ANALYSIS', name: 'Analysis', title: 'Analysis', icon: 'pie-chart-outline' },
  { code: 'vstrep', name: 'Report', title: 'Visit Report', icon: 'document-text-outline' },
];

/** Navigation from a form or a report to the four overview pages. It is the last element of such a page. */
@Component({
  selector: 'app-bottom-bar',
  imports: [PageStripComponent],
  template: `<app-page-strip [entries]="entries()" (chosen)="user.ucallpg($event)" />`,
})
export class BottomBarComponent {
  protected readonly user = inject(UserService);

  protected entries(): StripEntry[] {
    return buttons.map(button => ({ ...button, current: this.user.selectedpage === button.code }));
  }
}
