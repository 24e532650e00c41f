import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { dialled } from '../../platform/phone';
import { toInitialCap } from '../../platform/text';
import { VisitRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { CardTool, CardToolsComponent } from '../../shared/table/card-tools.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { MoreRowsComponent, pagesOf } from '../../shared/table/more-rows.component';
import { hasTableRoom } from '../../shared/table/table-room';
import { copiedUsers } from '../../shared/task/stored-task';

/** Follow-ups as a table on wide screens, otherwise as cards. On a desktop each row can be expanded. */
@Component({
  selector: 'app-followup-rows',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CardToolsComponent, IconButtonComponent, IconComponent, MoreRowsComponent, NgTemplateOutlet],
  templateUrl: './followup-rows.component.html',
  styleUrl: './followup-rows.component.scss',
})
export class FollowupRowsComponent {
  protected readonly user = inject(UserService);
  readonly rows = input.required<VisitRow[]>();
  readonly expanded = input.required<ReadonlySet<VisitRow>>();
  readonly wide = input(false);
  readonly ascending = input(false);
  readonly filteredBy = input('');

  readonly turned = output<VisitRow>();
  readonly sorted = output();
  readonly creators = output();
  readonly allocatees = output();
  readonly edited = output<VisitRow>();
  readonly chat = output<VisitRow>();
  readonly printed = output<VisitRow>();
  readonly added = output<VisitRow>();
  readonly moved = output<VisitRow>();
  readonly reopened = output<VisitRow>();

  private readonly arranged = computed(() => `${this.filteredBy()} ${this.ascending()}`);
  /** Rows consist of many elements, so only about two screens of them are rendered at a time. */
  protected readonly pages = pagesOf(this.rows, this.arranged, 30);
  protected readonly toInitialCap = toInitialCap;
  protected readonly dialled = dialled;
  protected readonly copiedUsers = copiedUsers;
  protected readonly isTask = this.user.app_type === 'TASK';
  /** Whether rows show their age. In the other editions, only the next step matters. */
  protected readonly hasAge = ['COMPLAINT', 'PROJECT', 'TASK'].includes(this.user.app_type);
  protected readonly hasNumber = !['DORVIK', 'MARKETING'].includes(this.user.app_type);
  protected readonly prints = this.user.app_type === 'COMPLAINT';

  /** Whether the rows are in a table. In the sales editions it has fewer columns and fits any desktop. */
  protected readonly tabled = computed(() => this.wide() && (hasTableRoom() || !this.hasNumber));

  protected readonly tools = computed((): CardTool[] => [
    {
      label: 'Followup',
      icon: this.ascending() ? 'arrow-up-outline' : 'arrow-down-outline',
      inForce: this.ascending(),
      use: () => this.sorted.emit(),
    },
    {
      label: 'Allocate By',
      icon: 'people-outline',
      inForce: this.filteredBy() === 'USR',
      use: () => this.creators.emit(),
    },
    {
      label: 'Allocate To',
      icon: 'person-outline',
      inForce: this.filteredBy() === 'ALLOCATE_TO',
      use: () => this.allocatees.emit(),
    },
  ]);

  /** The complaint numbers that the company's settings show: its own, the customer's, or both. */
  protected numbers({ COMPLAINT_NO, CUST_COMPLAINT_NO }: VisitRow): string[] {
    const { complaint_hide, cust_complaint_show } = this.user;
    return [complaint_hide === 'N' && COMPLAINT_NO, cust_complaint_show === 'Y' && CUST_COMPLAINT_NO].filter(
      (number): number is string => !!number,
    );
  }

  protected hasChat = ({ CHAT_COUNT }: VisitRow): boolean => CHAT_COUNT !== 'ERROR';
  protected hasMessages = ({ CHAT_COUNT }: VisitRow): boolean => Number(CHAT_COUNT) > 0;
}
