import { CdkDrag, CdkDragEnd } from '@angular/cdk/drag-drop';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toInitialCap } from '../../../platform/text';
import { UserService } from '../../../session/user/user.service';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { BoardProject, BoardRow, columnsOf, mayClose, mayOpen, short } from '../../board-rules';
import { ProjectBoard } from '../project-board';

/** One project's milestones as cards, each in the column of its state. */
@Component({
  selector: 'app-project-columns',
  imports: [CdkDrag, IconButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './project-columns.component.html',
  styleUrl: './project-columns.component.scss',
})
export class ProjectColumnsComponent {
  protected readonly user = inject(UserService);
  protected readonly board = inject(ProjectBoard);
  readonly project = input.required<BoardProject>();
  protected readonly counted = computed(() => columnsOf(this.project().DATA));

  protected readonly toInitialCap = toInitialCap;
  protected readonly short = short;
  /** On a touch screen a card can only be dragged after a long press, because other touches scroll the page. */
  protected readonly dragDelay = { touch: 350, mouse: 0 };

  protected mayClose = (row: BoardRow): boolean => mayClose(row, this.user);
  protected mayOpen = (row: BoardRow): boolean => mayOpen(row, this.user);

  /** Closes or reopens the dropped milestone. Its card returns to its place until the server confirms the change. */
  protected drop({ source, event }: CdkDragEnd, row: BoardRow): void {
    source.reset();
    // A call, a system gesture or a second finger has interrupted the drag: the user didn't drop the card.
    if (event.type === 'touchcancel' || ('touches' in event && event.touches.length)) return;
    void (this.mayOpen(row) ? this.board.open_checkin(row) : this.board.closetask(row));
  }
}
