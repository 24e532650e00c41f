import { Component, inject, output } from '@angular/core';
import { UserService } from '../../../session/user/user.service';
import { HourTaskCell } from '../../../shared/task-list';
import { DayTasks } from '../day-tasks';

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
  readonly created = output<string>();
  readonly opened = output<HourTaskCell>();

  protected isSaved = ({ description }: HourTaskCell): boolean => description.trim() !== '';
}
