import { Component, inject, output } from '@angular/core';
import { VisitRow } from '../../../../session/rows';
import { UserService } from '../../../../session/user/user.service';
import { IconButtonComponent } from '../../../controls/icon-button.component';
import { IconComponent } from '../../../controls/icon.component';
import { Pickers } from '../../../picker/pickers.service';
import { renewTask } from '../../../task/stored-task';
import { ListFrameComponent } from '../../frame/list-frame.component';

/** One task of the status lists, with its dates and how long it has waited. */
@Component({
  selector: 'app-task-card',
  imports: [IconButtonComponent, IconComponent, ListFrameComponent],
  templateUrl: './task-card.component.html',
  styleUrl: './task-card.component.scss',
})
export class TaskCardComponent {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  readonly picked = output<unknown>();

  protected readonly task = this.user.param_list as VisitRow;
  protected readonly allocated = /Alloc/.test(this.user.taskType);
  protected readonly closed = /Clos/.test(this.user.taskType);
  protected readonly hasMessages = Number(this.task.CHAT_CNT) > 0;

  async edit(): Promise<void> {
    const result = await this.pickers.task({ task_list: this.task, called_from: 'FOLLOWUP' });
    if (!result?.outcome) return;
    // A task that was closed or reopened belongs to another list.
    const stays = (await renewTask(this.user, this.task)) && result.outcome === 'SAVED';
    if (!stays) this.picked.emit(true);
  }

  openChat(): void {
    this.picked.emit(undefined);
    this.user.chat_comp_id = this.task;
    void this.user.navCtrl.navigateForward('/chat');
  }
}
