import { Component, input, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { GentblRow } from '../session/rows';
import { FieldComponent } from '../shared/controls/field.component';
import { IconButtonComponent } from '../shared/controls/icon-button.component';
import { withHeld } from '../shared/form/with-held';
import { PartyForm } from '../shared/party/party-record';

/** The additional fields of a party that is a project. Its milestones can't be allocated without them. */
@Component({
  selector: 'app-project-fields',
  imports: [FieldComponent, FormsModule, IconButtonComponent],
  template: `
    @let held = form();
    <label appField="Project Name" icon="document-text-outline" needed>
      <input name="gstin" autocomplete="off" [readonly]="!isNew()" [(ngModel)]="held.gstin" />
    </label>
    <div class="with-action">
      <label appField="Project Type" icon="pricetag-outline" needed>
        <select name="territory_s" [disabled]="locked()" [(ngModel)]="held.territory_s">
          @for (row of withHeld(types(), held.territory_s); track row.NAME) {
            <option [value]="row.NAME">{{ row.NAME }}</option>
          } @empty {
            @if (!mayAdd()) {
              <option disabled>Your administrator adds them.</option>
            }
          }
        </select>
      </label>
      @if (mayAdd()) {
        <button appIconButton="Add Project Type" icon="add-outline" (click)="added.emit($event)"></button>
      }
    </div>
  `,
  styleUrl: './_party-form.scss',
  styles: `
    :host {
      display: grid;
      gap: inherit;
    }
  `,
})
export class ProjectFieldsComponent {
  protected readonly withHeld = withHeld;
  readonly form = input.required<PartyForm>();
  readonly types = input.required<GentblRow[]>();
  readonly isNew = input(false);
  readonly locked = input(false);
  readonly mayAdd = input(false);
  readonly added = output<Event>();
}
