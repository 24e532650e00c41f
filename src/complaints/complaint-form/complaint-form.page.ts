import { Component, inject, Input, OnInit } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { filled } from '../../platform/form';
import { StatusReply } from '../../session/rows';
import { ComplaintSubfieldRow } from '../../session/rows/complaints';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { askBeforeClosing, MayBeLeft } from '../../shared/form/leaving';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { AskedSubfield, missing, SubfieldsOf, subfieldValues } from './subfields';
import type { IconName } from '../../shared/controls/icons';

interface Kind {
  type: string;
  placeholder: string;
  icon: IconName;
}
const kinds: Record<string, Kind | undefined> = {
  // A date input ignores placeholders, because browsers show their own example of a date.
  D: { type: 'date', placeholder: '', icon: 'calendar-outline' },
  N: { type: 'number', placeholder: 'Enter a number', icon: 'calculator-outline' },
};
const text: Kind = { type: 'text', placeholder: 'Enter text', icon: 'create-outline' };

/** Asks the company's own questions about one main type of complaint. */
@Component({
  selector: 'app-complaint-form',
  templateUrl: './complaint-form.page.html',
  styleUrl: './complaint-form.page.scss',
  imports: [formParts, IonButtons, IonContent, IonHeader, IonToolbar],
  providers: [UnsavedForm],
})
export class ComplaintFormPage implements OnInit {
  private readonly user = inject(UserService);
  private readonly overlay = inject(IonModalToken, { optional: true });
  private readonly unsaved = inject(UnsavedForm);
  @Input() list: SubfieldsOf = { product_typ: '', compno: '', usr: '' };

  /** Undefined until the questions are loaded. */
  protected rows?: AskedSubfield[];
  protected failed = false;
  protected saving = false;

  constructor() {
    askBeforeClosing(() => this.mayBeLeft());
  }

  ngOnInit(): void {
    if (this.list.product_typ) void this.load();
    else this.rows = [];
  }

  private readonly load = async (): Promise<void> => {
    const asked = filled({ field: this.list.product_typ });
    const request = this.user.p_service<{ DATA?: ComplaintSubfieldRow[] }>('producttype.php', asked);
    const answer = await answerOf(this.user, request, this.load);
    this.failed = !answer;
    if (answer) this.rows = answer.DATA ?? [];
  };

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.values(), this.saving);
  }

  private values(): object {
    return { ...this.rows?.map(({ value }) => value) };
  }

  protected kind = ({ DATA1 }: AskedSubfield) => kinds[DATA1 ?? ''] ?? text;

  protected readonly save = async (): Promise<void> => {
    if (this.saving || !this.rows) return;
    const unanswered = missing(this.rows);
    for (const { SUBFLDNM } of unanswered) await this.user.showAlert('', `Fill Mandatory fields for ${SUBFLDNM}`);
    const values = subfieldValues(this.rows, this.list);
    if (unanswered.length || !values.length) return;
    this.saving = true;
    const typed = this.values();
    const request = this.user.p_service<StatusReply>('save_complaint.php', filled({ data: JSON.stringify(values) }));
    const answer = await answerToSave(this.user, request, this.save);
    this.saving = false;
    if (answer?.STATUS === 'success') this.unsaved.begin(typed);
    else if (answer) this.user.showtoast(answer.MESSAGE || 'Some error occurred in service');
  };

  protected close(): void {
    if (this.overlay) void this.overlay.dismiss();
    else this.user.navCtrl.back();
  }
}
