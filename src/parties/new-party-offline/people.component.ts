import { Component, input, linkedSignal, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { PartyForm } from '../../shared/party/party-record';
import { FormSettings } from './form-settings';

type Cell = [field: keyof PartyForm, flag?: keyof FormSettings];

/** Up to four people of a party, typed directly into a table. On a phone each person is a small block. */
@Component({
  selector: 'app-people',
  imports: [FormsModule, IconButtonComponent],
  template: `
    <table class="typed">
      <thead>
        <tr>
          <th scope="col" [class.needed]="isNeeded('person')">Contact Person</th>
          <th scope="col" [class.needed]="isNeeded('phone')">Contact No.</th>
          <th scope="col">Designation</th>
        </tr>
      </thead>
      <tbody>
        @for (person of people; track $index; let place = $index) {
          @if (hasCells(person) && !(locked() && place && isEmpty(person))) {
            <tr [class.folds]="place && !unfolded().has(place) && isEmpty(person)" (focusin)="unfolded().add(place)">
              @for (cell of person; track cell[0]; let column = $index) {
                <td [attr.data-label]="headings[column]" [class.must]="isNeeded(cell[0])">
                  @if (isShown(cell)) {
                    <input
                      [attr.name]="cell[0]"
                      [attr.aria-label]="headings[column] + ' ' + (place + 1)"
                      [attr.aria-required]="isNeeded(cell[0]) || null"
                      [type]="column === 1 ? 'tel' : 'text'"
                      [attr.inputmode]="cell[0] === 'phone' && takesMobile() ? 'numeric' : null"
                      autocomplete="off"
                      placeholder=" "
                      [readonly]="locked()"
                      [(ngModel)]="form()[cell[0]]"
                    />
                    @if (calls() && cell[0] === 'phone') {
                      <button appIconButton="Call" icon="call-outline" (click)="called.emit()"></button>
                    }
                  }
                </td>
              }
            </tr>
          }
        }
      </tbody>
    </table>
  `,
  styleUrl: './typed-table.scss',
})
export class PeopleComponent {
  readonly form = input.required<PartyForm & Record<string, unknown>>();
  readonly settings = input.required<FormSettings>();
  /** Whether the first person's phone must be a mobile number. */
  readonly takesMobile = input(false);
  readonly locked = input(false);
  /** Whether the company calls through the app. */
  readonly calls = input(false);
  readonly called = output();

  /**
   * The people whose rows the user has focused. They stay unfolded: folding them would move what the user taps next.
   */
  protected readonly unfolded = linkedSignal({ source: this.form, computation: () => new Set<number>() });
  protected readonly headings = ['Contact Person', 'Contact No.', 'Designation'];
  protected readonly people: Cell[][] = [
    [['person'], ['phone'], ['designation']],
    [
      ['person2', 'shwperson2'],
      ['phone2', 'shwphone2'],
      ['designation2', 'shwdesg2'],
    ],
    [
      ['person3', 'shwperson3'],
      ['phone3', 'shwphone3'],
      ['designation3', 'shwdesg3'],
    ],
    [
      ['person4', 'shwperson4'],
      ['phone4', 'shwphone4'],
      ['designation4', 'shwdesg4'],
    ],
  ];

  protected isNeeded(field: keyof PartyForm): boolean {
    const { required_partyperson, required_partyphno, validphone } = this.settings();
    if (field === 'phone') return [required_partyphno, validphone].includes('Y');
    return field === 'person' && required_partyperson === 'Y';
  }

  protected isShown = ([, flag]: Cell): boolean => !flag || this.settings()[flag] === 'Y';
  protected isEmpty = (person: Cell[]): boolean => !person.some(([field]) => this.form()[field]);
  protected hasCells = (person: Cell[]): boolean => person.some(this.isShown);
}
