import { Component, inject, input, OnInit, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { getFormatDt, inputDate, onlyTime } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { removeDuplicates } from '../../platform/rows';
import { StatusReply } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../../shared/request/answer';
import { BusyDirective } from '../../shared/controls/busy.directive';
import { FieldComponent } from '../../shared/controls/field.component';
import { Pickers } from '../../shared/picker/pickers.service';
import { DateFieldComponent } from '../../shared/popover/dates/date-field.component';
import { refuse } from '../../shared/form/refuse';
import { reminderFault } from '../../shared/reminders/reminder-texts';
import { ReminderRequest } from '../records';

/** The form for a reminder about the task, for some of its users. */
@Component({
  selector: 'app-add-reminder',
  templateUrl: './add-reminder.component.html',
  styleUrl: './add-reminder.component.scss',
  imports: [BusyDirective, DateFieldComponent, FieldComponent, FormsModule],
})
export class AddReminderComponent implements OnInit {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);

  /** The reminder and its save key belong to the page, so that closing the panel loses nothing. */
  readonly remind = input.required<ReminderRequest>();
  readonly key = input.required<SaveKey>();
  readonly users = input.required<string[]>();
  readonly saved = output<string>();

  protected readonly today = inputDate(Date.now());
  private readonly now = onlyTime(new Date()).slice(0, 5);
  protected busy = false;

  /** The value of the date field. It isn't derived from `DT`, which would turn a half-typed year 0002 into 1902. */
  protected day = '';

  /** If the chat was left open overnight, the reminder still has yesterday's date and moves to today. */
  ngOnInit(): void {
    this.day = this.remind().DT && inputDate(this.remind().DT);
    if (this.day < this.today) this.remind().DT = this.day = this.today;
  }

  /** The earliest time that the user may pick. Only today has one. */
  protected get earliest(): string {
    return this.day === this.today ? this.now : '';
  }

  DateSelected(day: string): void {
    this.day = day;
    this.remind().DT = day && getFormatDt(day);
  }

  async SelectUsr(): Promise<void> {
    const users = removeDuplicates(this.users()).map(USR => ({ USR }));
    const rows = await this.pickers.users(users, this.remind().USR_SHOW);
    if (rows) Object.assign(this.remind(), { USR: rows, USR_SHOW: rows.map(({ USR }) => USR).join(',') });
  }

  async save_reminder(): Promise<void> {
    if (this.busy) return;
    const fault = reminderFault(this.day, this.remind().TM);
    if (fault) return refuse(this.user, fault);
    this.busy = true;
    const asked = pairs({ data: JSON.stringify(this.remind()), type: 'INSERT' }) + this.key().pair;
    const request = this.user.p_service<StatusReply>('save_reminder.php', asked);
    const answer = await answerToSave(this.user, request);
    // `busy` stays set: the panel is closing, and another tap must not save an empty reminder.
    if (answer?.STATUS === 'success') return this.saved.emit(answer.MESSAGE ?? '');
    if (answer) this.user.showtoast(answer.MESSAGE ?? '');
    this.busy = false;
  }
}
