import { Component } from '@angular/core';
import { TaskDetails } from '../../../session/rows';
import { LongTextComponent } from '../../table/long-text.component';
import { Panel } from '../panel';

/** Shows a task's users and dates, as the page of a shared link had them when it opened this panel. */
@Component({
  selector: 'app-task-details-panel',
  imports: [LongTextComponent],
  template: `
    <section>
      <h2>Task Details [03-SEP]</h2>
      <p>To : {{ task.ALLOCATE_TO }}</p>
      <p>By : {{ task.ALLOCATE_BY }}</p>
      <p><app-long-text [text]="'CC : ' + (task.FOLLOW_USER ?? []).join(', ')" /></p>
      <strong>Target : {{ task.TARGET_DT }}</strong>
      <strong>Followup : {{ task.FOLLOW_DT }}</strong>
      @if (task.CLOSE_DT) {
        <strong class="closed">Closed : {{ task.CLOSE_DT }}</strong>
      }
    </section>
  `,
  styles: `
    section {
      display: grid;
      gap: 8px;
      padding: 16px;
    }
    .closed {
      color: var(--danger);
    }
  `,
})
export class TaskDetailsComponent extends Panel {
  protected readonly task: TaskDetails = this.user.urlData.at(-1) ?? {};
}
