import { Component } from '@angular/core';
import type { IconName } from '../../controls/icons';
import { IconComponent } from '../../controls/icon.component';
import { Panel } from '../panel';

/** Explains the icons of the navigation strip. */
@Component({
  selector: 'app-info-panel',
  template: `
    <button class="panel-head" type="button" (click)="close()">
      <h2>App Options</h2>
      <ion-icon name="close-outline" aria-label="Close" />
    </button>
    @for (option of options; track option.caption) {
      <div class="row"><ion-icon [name]="option.icon" />{{ option.caption }}</div>
    }
  `,
  styles: `
    .panel-head {
      width: 100%;
      padding: 8px 16px;
    }
  `,
  imports: [IconComponent],
})
export class InfoComponent extends Panel {
  protected readonly options: { icon: IconName; caption: string }[] = [
    { icon: 'home-outline', caption: 'Task Dashboard' },
    { icon: 'business-outline', caption: 'Project/Department' },
    { icon: 'pie-chart-outline', caption: 'Analysis + CC' },
    { icon: 'calendar-outline', caption: 'Followup' },
    { icon: 'checkbox-outline', caption: 'Task Status + Performance' },
    { icon: 'document-text-outline', caption: 'Task Report' },
    { icon: 'search-outline', caption: 'Search' },
  ];
}
