import { Component, inject, output } from '@angular/core';
import { formatDates } from '../../../platform/dates';
import { VisitRow } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { MarkDirective } from '../../../shared/table/mark.directive';
import { MoreRowsComponent, pagesOf } from '../../../shared/table/more-rows.component';
import { aboutTask } from '../../hour-task';
import { AllTasks } from '../all-tasks';
import { TaskView } from '../task-view';

/** The list of all tasks: by date in the server's order, or with unread tasks first. */
@Component({
  selector: 'app-task-list',
  templateUrl: './task-list.component.html',
  styleUrl: './task-list.component.scss',
  imports: [MarkDirective, MoreRowsComponent],
})
export class TaskListComponent {
  private readonly user = inject(UserService);
  private readonly view = inject(TaskView);
  protected readonly all = inject(AllTasks);
  readonly opened = output<VisitRow>();

  protected readonly pages = pagesOf(this.all.filter_arr, this.all.searchTerm, 50);
  protected readonly formatDates = formatDates;

  protected about = ({ PARTY, USR, ALLOCATE_TO }: VisitRow): string =>
    aboutTask(PARTY ?? '', [USR ?? '', ALLOCATE_TO ?? ''], this.view.mode, this.user.varplatform === 'core');

  /** Whether the picture is marked as the user's own. The phone's list by date doesn't mark it. */
  protected isOwn(picture: string): boolean {
    return picture === this.view.imgpath && (this.all.isToggleOn || this.user.varplatform === 'core');
  }
}
