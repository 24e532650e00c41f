import { Component, inject, input, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { AlertController } from '@ionic/angular/alert-controller';
import { inputDate } from '../../platform/dates';
import { today } from '../../platform/today';
import { ComplaintChoiceList, ComplaintFieldRow } from '../../session/rows/complaints';
import { UserService } from '../../session/user/user.service';
import { FieldComponent } from '../../shared/controls/field.component';
import { MachineRow } from '../../shared/party/party-record';
import { Pickers } from '../../shared/picker/pickers.service';
import { ComplaintDetails } from './complaint-details';
import { hideshow, isReadonly, isRequired, openNumbers, opensList, shownFields, textOf } from './detail-fields';
import type { IconName } from '../../shared/controls/icons';

/** Shows the company's own questions about a complaint. The answers are written into the rows of `ComplaintDetails`. */
@Component({
  selector: 'app-detail-fields',
  templateUrl: './detail-fields.component.html',
  styleUrl: './detail-fields.component.scss',
  imports: [FormsModule, FieldComponent],
})
export class DetailFieldsComponent {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  private readonly alerts = inject(AlertController);
  protected readonly details = inject(ComplaintDetails);

  /** The party's machines. */
  readonly contact_list = input<MachineRow[]>([]);
  readonly done = output();

  protected curdate = (): string => inputDate(today());
  protected readonly types: Record<string, string | undefined> = { DATE: 'date', NUMBER: 'number' };
  protected readonly icons: Record<string, IconName | undefined> = {
    DATE: 'calendar-outline',
    NUMBER: 'calculator-outline',
  };

  private get questions(): ComplaintFieldRow[] {
    return this.details.flex_arr ?? [];
  }

  protected shown = (): ComplaintFieldRow[] => shownFields(this.questions, this.user);
  protected required = (field: ComplaintFieldRow): boolean => isRequired(field, this.user);
  protected readonly = (field: ComplaintFieldRow): boolean => isReadonly(field, this.user);
  protected readonly textOf = textOf;
  protected lists = (field: ComplaintFieldRow): boolean => opensList(field, this.user);

  protected async open_popup(field: ComplaintFieldRow): Promise<void> {
    const value = await this.choose(field);
    if (!value) return;
    field.FVALUE = value;
    hideshow(this.questions, field, this.user);
  }

  private async choose({ LABEL, LISTTYPE, POPTYPE, FVALUE }: ComplaintFieldRow): Promise<string | undefined> {
    if (LISTTYPE === 'CONTACTLIST') {
      const rows = this.contact_list().map(row => ({ ...row }));
      const machine = await this.pickers.value('CONTACTLIST', rows, `Select ${LABEL}`);
      return (machine as MachineRow | undefined)?.MODELNO;
    }
    const list = (await this.details.choices())?.find(({ NAME }) => NAME === LISTTYPE);
    if (!list) return undefined;
    if (POPTYPE === 'SELPOP') return this.select(list, String(FVALUE ?? ''));
    if (POPTYPE !== 'MODAL') return undefined;
    return (await this.pickers.value('COMDETAIL', list.DETAIL_LIST ?? [], list.PRODCONS ?? ''))?.PRODISC ?? undefined;
  }

  /** Lets the user choose from a short list in an alert. */
  private async select({ PRODCONS, DETAIL_LIST }: ComplaintChoiceList, chosen: string): Promise<string | undefined> {
    const inputs = (DETAIL_LIST ?? []).map(({ PRODISC }) => ({
      type: 'radio' as const,
      label: PRODISC ?? '',
      value: PRODISC?.trim(),
      checked: PRODISC?.trim() === chosen,
    }));
    const buttons = [
      { text: 'Cancel', role: 'cancel' },
      { text: 'OK', role: 'done' },
    ];
    const alert = await this.alerts.create({ header: PRODCONS ?? '', inputs, buttons });
    await alert.present();
    const { role, data } = await alert.onDidDismiss<{ values?: string }>();
    return role === 'done' ? data?.values : undefined;
  }

  /** Leads back to the form, unless an answer requires numbers that are still missing. */
  backtobasic(): void {
    const labels = openNumbers(this.shown());
    if (labels) this.user.showtoast(`Please Enter ${labels}`);
    else this.done.emit();
  }
}
