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

/** Sets a reminder on the task for some of its users. */
@Component({
  selector: 'app-add-reminder',
  templateUrl: './add-reminder.component.html',
  styleUrl: './add-reminder.component.scss',
  imports: [BusyDirective, DateFieldComponent, FieldComponent, FormsModule],
})
export class AddReminderComponent implements OnInit {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);

  /** Kept by the page: closing the panel loses nothing, and the reminder goes on under its key. */
  readonly remind = input.required<ReminderRequest>();
  readonly key = input.required<SaveKey>();
  readonly users = input.required<string[]>();
  readonly saved = output<string>();

  protected readonly today = inputDate(Date.now());
  private readonly now = onlyTime(new Date()).slice(0, 5);
  protected busy = false;

  /** What the field says: while its year is typed, "0002" must not come back as 1902. */
  protected day = '';

  /** A chat that stood open overnight proposes yesterday. */
  ngOnInit(): void {
    this.day = this.remind().DT && inputDate(this.remind().DT);
    if (this.day < this.today) this.remind().DT = this.day = this.today;
  }

  /** Only today has hours that are over. */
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
    // The panel is on its way out: a last tap must not set an empty reminder.
    if (answer?.STATUS === 'success') return this.saved.emit(answer.MESSAGE ?? '');
    if (answer) this.user.showtoast(answer.MESSAGE ?? '');
    this.busy = false;
  }
}
