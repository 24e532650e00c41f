import { Component, computed, input, output } from '@angular/core';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { DateLike, getFormatDt, inputDate } from '../../platform/dates';

const bound = (date: DateLike | undefined): string | undefined => {
  const text = date ? inputDate(date) : '';
  return /^\d/.test(text) ? text : undefined;
};

/** Shows a month to pick a day from, and emits the day as DD-MMM-YYYY. */
@Component({
  selector: 'app-day-picker',
  imports: [IonDatetime],
  template: `
    <ion-datetime
      presentation="date"
      size="cover"
      [locale]="locale"
      [min]="min()"
      [max]="max()"
      [value]="chosen()"
      (ionChange)="changed($event)"
    />
  `,
})
export class DayPickerComponent {
  /** The first and the last day that may be picked. */
  readonly from = input<DateLike>();
  readonly to = input<DateLike>();
  readonly value = input<DateLike>();
  readonly picked = output<string>();

  /** Always the Gregorian calendar: in Persian or Thai, `ion-datetime` would write other dates than the app does. */
  protected readonly locale = new Intl.Locale(new Intl.DateTimeFormat().resolvedOptions().locale, {
    calendar: 'gregory',
  }).toString();
  protected readonly min = computed(() => bound(this.from()));
  protected readonly chosen = computed(() => bound(this.value()));
  /** By default `ion-datetime` ends with the current year, and in December nobody could plan for January. */
  protected readonly max = computed(() => bound(this.to()) ?? `${new Date().getFullYear() + 10}-12-31`);

  changed({ target, detail }: CustomEvent): void {
    // Turning the wheels for month and year changes the value, too, but the user hasn't picked a day yet.
    if ((target as HTMLElement).classList.contains('show-month-and-year')) return;
    this.picked.emit(getFormatDt(String(detail.value).slice(0, 10)));
  }
}
