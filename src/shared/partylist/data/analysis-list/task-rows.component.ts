import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { IonPopover } from '@ionic/angular/ion-popover';
import { VisitRow } from '../../../../session/rows';
import { UserService } from '../../../../session/user/user.service';
import { IconComponent } from '../../../controls/icon.component';
import { IconButtonComponent } from '../../../controls/icon-button.component';
import { LongTextComponent } from '../../../table/long-text.component';
import { MarkDirective } from '../../../table/mark.directive';
import { copiedUsers } from '../../../task/stored-task';
import { MoreRowsComponent, pagesOf } from '../../../table/more-rows.component';
import { RowsView } from './analysis-rows';

/** Tasks as a table on desktops, as cards elsewhere. */
@Component({
  selector: 'app-task-rows',
  imports: [
    IconButtonComponent,
    IconComponent,
    IonPopover,
    LongTextComponent,
    MarkDirective,
    MoreRowsComponent,
    NgTemplateOutlet,
  ],
  templateUrl: './task-rows.component.html',
  styleUrl: './task-rows.component.scss',
})
export class TaskRowsComponent {
  protected readonly user = inject(UserService);
  readonly list = input.required<RowsView>();
  /** Within a history, tasks don't open another history. */
  readonly inHistory = input(false);
  readonly opened = output<VisitRow>();
  readonly chat = output<VisitRow>();
  readonly edit = output<VisitRow>();

  protected readonly pages = pagesOf(computed(() => this.list().shown()));
  protected readonly details = signal<{ row: VisitRow; event: Event } | undefined>(undefined);

  protected readonly copiedUsers = copiedUsers;
  protected hasChat = ({ CHAT_COUNT }: VisitRow): boolean => CHAT_COUNT !== 'ERROR';
  protected hasMessages = ({ CHAT_COUNT }: VisitRow): boolean => Number(CHAT_COUNT) > 0;
  protected mayEdit = ({ USR, ALLOCATE_TO }: VisitRow): boolean => [USR, ALLOCATE_TO].includes(this.user.varUsr);
}
