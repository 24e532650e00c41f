import { Component, inject, output } from '@angular/core';
import { UserService } from '../../../session/user/user.service';
import { HourTaskCell } from '../../../shared/task/task-list';
import { aboutTask } from '../../hour-task';
import { DayTasks } from '../day-tasks';
import { TaskView } from '../task-view';

/** The hours of the shown day with their tasks. */
@Component({
  selector: 'app-day-grid',
  templateUrl: './day-grid.component.html',
  styleUrl: './day-grid.component.scss',
  host: { '[class.core]': "user.varplatform === 'core'" },
})
export class DayGridComponent {
  protected readonly user = inject(UserService);
  protected readonly day = inject(DayTasks);
  private readonly view = inject(TaskView);
  readonly created = output<string>();
  readonly opened = output<HourTaskCell>();

  protected about = ({ title, usr, allocate }: HourTaskCell): string =>
    aboutTask(title, [usr, allocate], this.view.mode, this.user.varplatform === 'core');
  protected isSaved = ({ description }: HourTaskCell): boolean => description.trim() !== '';
}
