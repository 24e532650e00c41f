import { Component, inject, OnInit, ViewEncapsulation } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { firstValueFrom } from 'rxjs';
import { getFormatDt, inputDate } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { ReminderRow, StatusReply } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../request/answer';
import { BusyDirective } from '../controls/busy.directive';
import { FieldComponent } from '../controls/field.component';
import { IconButtonComponent } from '../controls/icon-button.component';
import { NetworkBannerComponent } from '../network-banner/network-banner.component';
import { DateFieldComponent } from '../popover/dates/date-field.component';
import { tellUsers } from '../task/notices';
import { askBeforeClosing } from '../form/leaving';
import { refuse } from '../form/refuse';
import { UnsavedForm } from '../form/unsaved-form';
import { chatLine, reminderFault, reminderMail, reminderNews } from './reminder-texts';

interface EditReply extends StatusReply {
  /** The names of the reminder's users, in one text. */
  USERS?: string;
}

/** Moves a reminder to another day or time and notifies its users. Closes with `true` after saving. */
@Component({
  selector: 'app-reminder-edit',
  templateUrl: './reminder-edit.page.html',
  styleUrl: './reminder-edit.page.scss',
  // These styles also set the size of the modal around the form.
  encapsulation: ViewEncapsulation.None,
  imports: [
    BusyDirective,
    DateFieldComponent,
    FieldComponent,
    FormsModule,
    IconButtonComponent,
    NetworkBannerComponent,
  ],
  providers: [UnsavedForm],
})
export class ReminderEditPage implements OnInit {
  protected readonly user = inject(UserService);
  private readonly frame = inject(IonModalToken);
  private readonly unsaved = inject(UnsavedForm);

  /** Set by the page that opens this one. */
  row: ReminderRow = {};

  protected readonly datemon_min = inputDate(new Date());
  protected readonly entry = { day: '', time: '' };
  protected busy = false;

  constructor() {
    askBeforeClosing(() => this.unsaved.mayBeLeft(this.entry, this.busy));
  }

  ngOnInit(): void {
    const day = inputDate(this.row.DT ?? '');
    Object.assign(this.entry, { day: day.includes('NaN') ? '' : day, time: this.row.TM ?? '' });
    this.unsaved.begin(this.entry);
  }

  protected close(saved?: true): void {
    if (saved) this.unsaved.begin(this.entry);
    void this.frame.dismiss(saved);
  }

  protected async save_reminder(): Promise<void> {
    if (this.busy) return;
    const fault = reminderFault(this.entry.day, this.entry.time);
    if (fault) return refuse(this.user, fault);
    this.busy = true;
    const { REMARKS, BYUSR, TOUSR, PERIOD, SNO, TASKREM } = this.row;
    const remind = {
      DT: getFormatDt(this.entry.day),
      TM: this.entry.time,
      REMARKS,
      BYUSR,
      TOUSR,
      PERIOD,
      SNO,
      TASKREM,
    };
    const request = pairs({ data: JSON.stringify(remind), type: 'EDIT' });
    const answer = this.user.p_service<EditReply>('save_reminder.php', request);
    const reply = await answerToSave(this.user, answer, () => this.save_reminder());
    const { STATUS, MESSAGE, USERS = '' } = reply ?? {};
    this.busy = false;
    if (STATUS === 'success') {
      void this.tell(remind, USERS);
      void this.user.sendEmailR(reminderMail(remind), TOUSR ?? '');
      this.close(true);
    }
    if (MESSAGE) this.user.showtoast(MESSAGE);
  }

  /** Writes a message into the task's chat, and notifies the users only if that was saved. */
  private async tell(remind: ReminderRow, users: string): Promise<void> {
    const REMARK = chatLine(remind, this.user.varUsr, users);
    const line = {
      CALLNO: remind.PERIOD,
      ENTDT: getFormatDt(new Date()),
      REMARK,
      FROM_USR: this.user.varUsr,
      TO_USR: remind.TOUSR,
      READ_BY: null,
      TAG_PREFIX: '',
      TAG_PREFIX_SNO: '',
    };
    const request = this.user.sendchat(pairs({ data: JSON.stringify(line) }) + new SaveKey().pair);
    const saved = await firstValueFrom(request).catch(() => undefined);
    if (saved?.status !== 'success' || !users) return;
    const addresses = await this.user.companyList('Task_Telegrams');
    tellUsers(this.user, addresses, reminderNews(remind, this.user, users, REMARK));
  }
}
