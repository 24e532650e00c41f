import { Component, inject, input, output } from '@angular/core';
import { UserService } from '../../session/user/user.service';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { PartyPosition } from '../../shared/party/party-position';
import { WorkParties } from '../work-parties';
import type { WorkEntry } from './work-form';

interface ShownParty extends WorkEntry {
  party_address?: string;
  party_station?: string;
  party_pincode?: string;
}

/** Shows the form's party and its distance. Users who work on a complaint or milestone also see what it is about. */
@Component({
  selector: 'app-party-field',
  imports: [FieldComponent, IconComponent],
  templateUrl: './party-field.component.html',
  styleUrl: './party-field.component.scss',
  host: { class: 'form-part' },
})
export class PartyFieldComponent {
  protected readonly user = inject(UserService);
  protected readonly place = inject(PartyPosition);
  protected readonly parties = inject(WorkParties);

  readonly entry = input.required<ShownParty>();
  readonly distance = input('');
  /** The user wants to choose a party. */
  readonly wanted = output();
}
