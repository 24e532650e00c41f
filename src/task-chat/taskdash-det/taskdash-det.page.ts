import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { BarComponent } from '../../shared/bar/bar.component';
import { Pickers } from '../../shared/picker/pickers.service';
import { renewTask } from '../../shared/task/stored-task';
import { countColumns } from '../taskstatus/task-table/task-columns';
import { TaskTableComponent } from '../taskstatus/task-table/task-table.component';

/** Lists the tasks behind a count of the task dashboard. */
@Component({
  selector: 'app-taskdash-det',
  template: `
    <app-bar heading="Task Dash Details" home="/taskdash" />
    <ion-content>
      @if (columns) {
        <div [class.core]="user.varplatform === 'core'">
          <app-task-table [rows]="gridData" [columns]="columns" (edited)="modifyTask($event)" />
          @if (!gridData.length) {
            <p class="empty">No tasks behind this count.</p>
          }
        </div>
      } @else {
        <p class="empty">
          Choose a count on the tasks' dashboard.<br /><br />
          <button class="quiet-action" type="button" (click)="start()">Tasks Dashboard</button>
        </p>
      }
    </ion-content>
  `,
  styles: `
    .core {
      max-height: calc(100% - 38px);
      margin: var(--gutter);
      overflow: auto;
      border: 1px solid var(--line);
      border-radius: var(--radius);
      background: var(--card);
    }
  `,
  imports: [BarComponent, IonContent, TaskTableComponent],
})
export class TaskdashDetPage {
  protected readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);

  private readonly type = this.user.taskDashType;
  protected readonly columns = countColumns[this.type];
  protected gridData =
    this.type === 'NW' ? this.user.taskDashData.filter(({ NEWCHATDET }) => NEWCHATDET?.length) : this.user.taskDashData;

  protected start(): void {
    void this.user.navCtrl.navigateRoot('/taskdash');
  }

  protected async modifyTask(task_list: VisitRow): Promise<void> {
    const result = await this.pickers.task({ task_list, called_from: 'TASK_STATUS' });
    if (!result?.outcome) return;
    // A task that was closed or reopened leaves the list, except for the counts of new tasks and new messages, which
    // don't depend on its status.
    const counts = result.outcome === 'SAVED' || ['N', 'NW'].includes(this.type);
    const stays = (await renewTask(this.user, task_list)) && counts;
    if (!stays) this.gridData = this.gridData.filter(row => row !== task_list);
  }
}
