import { Component, inject, input } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { UserService } from '../../session/user/user.service';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { blankMachine, MachineRow } from '../../shared/party/party-record';

/** The machines at a party's site. The user types them directly into a table, and adds rows to it. */
@Component({
  selector: 'app-machines',
  imports: [FormsModule, IconButtonComponent],
  template: `
    <table class="typed machines">
      <thead>
        <tr>
          @for (column of columns; track column[0]) {
            <th scope="col">{{ column[1] }}</th>
          }
          <td></td>
        </tr>
      </thead>
      <tbody>
        @for (row of machines(); track row; let place = $index) {
          <tr>
            @for (column of columns; track column[0]) {
              <td [attr.data-label]="column[1]">
                <input
                  [attr.name]="column[0] + place"
                  [attr.aria-label]="column[1] + ' ' + (place + 1)"
                  autocomplete="off"
                  placeholder=" "
                  [readonly]="locked()"
                  [(ngModel)]="row[column[0]]"
                />
              </td>
            }
            <td class="add">
              @if (!locked()) {
                <button appIconButton="Add a machine" icon="add-outline" (click)="addnext_row(row)"></button>
              }
            </td>
          </tr>
        }
      </tbody>
    </table>
  `,
  styleUrl: './typed-table.scss',
})
export class MachinesComponent {
  private readonly user = inject(UserService);
  readonly machines = input.required<MachineRow[]>();
  readonly locked = input(false);

  protected readonly columns: [keyof MachineRow, string][] = [
    ['MODELNO', 'Model No'],
    ['SERIALNO', 'Serial No'],
    ['MREMARKS', 'Remark'],
  ];

  protected addnext_row({ MODELNO, SERIALNO }: MachineRow): void {
    if (!MODELNO) this.user.showtoast('Please Enter Model No.');
    else if (!SERIALNO) this.user.showtoast('Please Enter Serial No.');
    else this.machines().push(blankMachine());
  }
}
