import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { toInitialCap } from '../../../platform/text';
import { UserService } from '../../../session/user/user.service';
import { IconComponent } from '../../../shared/controls/icon.component';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { hasTableRoom } from '../../../shared/table/table-room';
import { BoardProject, BoardRow, mayClose, mayOpen, short } from '../../board-rules';
import { ProjectBoard } from '../project-board';

/** The milestones of each project, one below the other. */
@Component({
  selector: 'app-project-table',
  imports: [IconButtonComponent, IconComponent, NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './project-table.component.html',
  styleUrl: './project-table.component.scss',
})
export class ProjectTableComponent {
  protected readonly user = inject(UserService);
  protected readonly board = inject(ProjectBoard);
  readonly projects = input.required<readonly BoardProject[]>();

  protected readonly hasTableRoom = hasTableRoom;
  protected readonly toInitialCap = toInitialCap;
  protected readonly short = short;
  /** The projects that are collapsed, and the rows whose details are shown. */
  private readonly expand = signal<ReadonlySet<unknown>>(new Set());

  protected isExpanded = (what: unknown): boolean => this.expand().has(what);
  protected toggle(what: unknown): void {
    this.expand.update(held => {
      const next = new Set(held);
      if (!next.delete(what)) next.add(what);
      return next;
    });
  }

  protected mayClose = (row: BoardRow): boolean => mayClose(row, this.user);
  protected mayOpen = (row: BoardRow): boolean => mayOpen(row, this.user);
  protected isLate = ({ DAYS }: BoardRow): boolean => Number(DAYS) < 0;
}
