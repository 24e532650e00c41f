import { Component, computed, inject, input, OnInit, output, signal } from '@angular/core';
import { pairs } from '../../../platform/form';
import { AnyRow } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { IconButtonComponent } from '../../controls/icon-button.component';
import { Column } from '../../table/column';
import { matchRows } from '../../table/match-rows';
import { PickTableComponent } from '../../table/pick-table.component';
import { ExtendedType, Pickers } from '../../picker/pickers.service';
import { ListFrameComponent } from '../frame/list-frame.component';
import { Mode } from '../modes';

/** The lists of values that the company keeps in its settings table, some of which the user may extend. */
@Component({
  selector: 'app-value-list',
  imports: [IconButtonComponent, ListFrameComponent, PickTableComponent],
  templateUrl: './value-list.component.html',
})
export class ValueListComponent implements OnInit {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  readonly mode = input.required<Mode>();
  readonly picked = output<unknown>();

  protected readonly term = signal('');
  private readonly rows = signal<readonly AnyRow[]>([]);
  protected readonly found = computed(() => matchRows(this.rows(), ['NAME'], this.term()));

  // Whether closing a complaint requires a code, and whether the customer is notified
  private readonly showclose_otp = signal('N');
  private readonly comp_otp = signal('NO');
  private readonly comm_otp = signal('YES');

  protected readonly columns = computed<Column[]>(() => {
    const columns: Column[] = [{ heading: 'Name', show: 'NAME' }];
    if (['COMPLAINT', 'PROJECT', 'TASK'].includes(this.user.app_type)) {
      columns.push({ heading: 'Sequence', show: 'PRODISC' });
    }
    if (this.showclose_otp() !== 'Y') return columns;
    const ofComplaint = (value: string) => (row: AnyRow) => (row['NAME'] === 'Complaint' ? value : '');
    return [
      ...columns,
      { heading: 'Close OTP', show: ofComplaint(this.comp_otp()) },
      { heading: 'Communication', show: ofComplaint(this.comm_otp()) },
    ];
  });

  ngOnInit(): void {
    this.rows.set(this.mode().rows ?? []);
    if (this.mode().addsTo !== 'CURRENT CALL TYPE') return;
    this.readSetting('SHOW_COMPLAINT_CLOSE_OTP', this.showclose_otp.set);
    this.readSetting('COMPLAINT_CLOSE_OTP', this.comp_otp.set);
    this.readSetting('COMMUNICATION_Y_N', this.comm_otp.set);
  }

  private readSetting(type: string, keep: (value: string) => void): void {
    this.user.get_gentfield(pairs({ type })).subscribe({
      next: rows => rows?.[0]?.NAME && keep(rows[0].NAME),
      error: () => undefined,
    });
  }

  pick(name: AnyRow): void {
    this.picked.emit({ name, complaint_otp: this.comp_otp(), communication_otp: this.comm_otp() });
  }

  protected addmytype(event: Event, type: ExtendedType): Promise<void> {
    return this.pickers.newValue(type, event, row => {
      // Added to the opener's list as well, so that the value is there the next time, too.
      this.mode().rows?.push(row);
      this.rows.update(rows => (rows.includes(row) ? [...rows] : [...rows, row]));
    });
  }
}
