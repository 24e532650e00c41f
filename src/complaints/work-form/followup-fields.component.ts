import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { getday } from '../../platform/dates';
import { UserService } from '../../session/user/user.service';
import { FieldComponent } from '../../shared/controls/field.component';
import { Overlays } from '../../shared/picker/overlays.service';
import type { WorkEntry } from './work-form';

/** The fields for the date and the action of the follow-up. */
@Component({
  selector: 'app-followup-fields',
  imports: [FieldComponent],
  host: { class: 'form-part' },
  template: `
    @let held = entry();
    @if (user.shwfollowdt === 'Y' || user.shwfollowaction === 'Y') {
      <h2>Follow-up</h2>
    }
    @if (user.shwfollowdt === 'Y') {
      <button appField="Date" icon="calendar-outline" class="half" (click)="openCalendar()">
        <output>{{ held.followdt }}</output>
        <b>{{ getday(held.followdt) }}</b>
      </button>
    }
    @if (user.shwfollowaction === 'Y') {
      <div class="half with-action">
        <button appField="Action" icon="flag-outline" name="action" [needed]="needed()" (click)="wanted.emit()">
          <output>{{ action() }}</output>
        </button>
        <ng-content />
      </div>
    }
  `,
  styles: `
    h2 {
      grid-column: 1 / -1;
      margin: 4px 0 -4px;
      font-size: 15px;
    }
    @media (max-width: 400px) {
      output {
        font-size: 14px;
      }
    }
  `,
})
export class FollowupFieldsComponent {
  protected readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);

  readonly entry = input.required<WorkEntry>();
  /** The chosen action, or the one that the company presets. */
  readonly action = input.required<string>();
  /** Whether the action is mandatory. */
  readonly needed = input(false, { transform: booleanAttribute });
  /** The user wants to choose another action. */
  readonly wanted = output();

  protected readonly getday = getday;

  protected async openCalendar(): Promise<void> {
    const day = await this.overlays.modal<string>('calendar', { option: { value: this.entry().followdt } });
    if (day) this.entry().followdt = day;
  }
}
