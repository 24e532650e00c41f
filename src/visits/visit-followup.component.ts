import { Component, inject, input, output } from '@angular/core';
import { UserService } from '../session/user/user.service';
import { FieldComponent } from '../shared/controls/field.component';
import { Overlays } from '../shared/picker/overlays.service';

/** The follow-up fields of a visit: the action, and the date, which is written into the form's entry. */
@Component({
  selector: 'app-visit-followup',
  imports: [FieldComponent],
  template: `
    <h2>Follow-up</h2>
    @if (user.shwfollowaction === 'Y') {
      <button
        appField="Action"
        icon="flag-outline"
        name="action"
        [disabled]="locked()"
        [class.wanted]="lacks().has('action')"
        (click)="wanted.emit()"
      >
        <output>{{ entry().action }}</output>
      </button>
    }
    @if (user.shwfollowdt === 'Y' && !ofDay()) {
      <button
        appField="Date"
        icon="calendar-outline"
        name="followdt"
        [class.wanted]="lacks().has('followdt')"
        (click)="openCalendar()"
      >
        <output>{{ entry().followdt }}</output>
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: inherit;
    }
    h2 {
      flex: 1 1 100%;
      margin: 8px 0 0;
    }
    button {
      flex: 1 1 150px;
    }
    /* Keeps the date on one line. */
    [name='followdt'] {
      min-width: max-content;
    }
  `,
})
export class VisitFollowupComponent {
  protected readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);

  readonly entry = input.required<{ action: string; followdt: string }>();
  /** The names of the fields for which Save would refuse the entry. */
  readonly lacks = input.required<Set<string>>();
  /** Whether the action can't be changed. */
  readonly locked = input(false);
  /** Whether the form marks a working day, which needs no follow-up date. */
  readonly ofDay = input(false);
  /** The user wants to choose an action. */
  readonly wanted = output();

  protected async openCalendar(): Promise<void> {
    const entry = this.entry();
    const option = { from: Date.now(), to: this.user.enddate, value: entry.followdt || undefined };
    entry.followdt = (await this.overlays.modal<string>('calendar', { option })) ?? entry.followdt;
  }
}
