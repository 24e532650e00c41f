import { Component, ElementRef, inject, OnDestroy, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { ReminderRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { IconButtonComponent } from '../controls/icon-button.component';
import { NetworkBannerComponent } from '../network-banner/network-banner.component';
import { Overlays } from '../picker/overlays.service';
import { BarComponent } from '../bar/bar.component';
import { SearchFieldComponent } from '../search-field/search-field.component';
import { LongTextComponent } from '../table/long-text.component';
import { dayOf, ReminderDay, ReminderLists } from './reminder-lists';

/**
 * Shows the reminders. In the list of all tasks, a reminder leads to its chat: this page closes with its row, and the
 * opener opens the chat.
 */
@Component({
  selector: 'app-reminders',
  templateUrl: './reminders.page.html',
  styleUrl: './reminders.page.scss',
  imports: [
    BarComponent,
    IconButtonComponent,
    IonContent,
    LongTextComponent,
    NetworkBannerComponent,
    SearchFieldComponent,
  ],
})
export class RemindersPage implements OnInit, OnDestroy {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly frame = inject(IonModalToken);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Set by the opener. */
  lists = new ReminderLists(this.user);

  protected readonly days: [day: ReminderDay, name: string][] = [
    ['PREVIOUS', 'Previous'],
    ['TODAY', 'Today'],
    ['NEXT', 'Next'],
  ];
  protected highlighted?: ReminderRow;
  private timer?: ReturnType<typeof setTimeout>;

  ngOnInit(): void {
    this.lists.showMine();
    // The page that opens this one may have loaded the reminders days ago.
    this.lists.getAllReminders();
    this.timer = setTimeout(() => this.today_rem(), 1000);
  }

  /** Focuses and highlights today's first reminder, unless the user is already searching. */
  private today_rem(): void {
    const row = this.lists.View_reminders.find(reminder => dayOf(reminder) === 'TODAY');
    if (!row || document.activeElement instanceof HTMLInputElement) return;
    this.element.querySelector<HTMLElement>(`[data-sno="${CSS.escape(row.SNO ?? '')}"]`)?.focus();
    this.highlighted = row;
    this.timer = setTimeout(() => (this.highlighted = undefined), 100);
  }

  /** Reminders that users set for themselves have a border in another colour. */
  protected isOwn = ({ BYUSR, TOUSR }: ReminderRow): boolean => BYUSR === TOUSR && TOUSR === this.user.varUsr;
  protected isMine = ({ BYUSR }: ReminderRow): boolean => BYUSR?.toUpperCase() === this.user.varUsr.toUpperCase();

  protected close(task?: ReminderRow): void {
    void this.frame.dismiss(task);
  }

  protected async editRemind(row: ReminderRow): Promise<void> {
    if (await this.overlays.modal<true>('reminderEdit', { row }, '')) this.lists.getAllReminders();
  }

  ngOnDestroy(): void {
    clearTimeout(this.timer);
  }
}
