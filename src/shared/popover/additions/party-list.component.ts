import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { pairs } from '../../../platform/form';
import { filter, removeDuplicates } from '../../../platform/rows';
import { FieldComponent } from '../../controls/field.component';
import { RowKeysDirective } from '../../row-keys.directive';
import { Panel } from '../panel';

/** Adds a station, a state or a party type to the lists of the party form. */
@Component({
  selector: 'app-party-list-panel',
  templateUrl: './party-list.component.html',
  styleUrl: './party-list.component.scss',
  imports: [FieldComponent, FormsModule, RowKeysDirective],
})
export class PartyListComponent extends Panel<'success'> {
  protected readonly code = this.user.calledfor;
  protected ad_state = '';
  protected ad_station = '';
  protected ad_type = '';
  /** The opener's rows hold a state once for each of its stations. */
  private readonly states = removeDuplicates(this.user.pop_state.map(({ STATE }) => String(STATE ?? '')));
  /** The known states that match what is typed. */
  protected paid_list: string[] = [];

  protected searchState(): void {
    const search = this.code === 'Add Station' && this.ad_state;
    this.paid_list = search ? filter(this.states, undefined, search) : [];
  }

  protected pickState(state: string): void {
    this.ad_state = state;
    this.paid_list = [];
  }

  /** The list lies over the next field, so it closes when the user turns away from it. */
  protected leaveSearch({ currentTarget, relatedTarget }: FocusEvent): void {
    if (!(currentTarget as HTMLElement).contains(relatedTarget as Node | null)) this.paid_list = [];
  }

  protected add(): Promise<void> {
    if (this.code === 'Add CTG TYPE') {
      return this.save(this.user.saveparty_type(pairs({ new_type: this.ad_type }) + this.key.pair), 'success');
    }
    const type = this.code === 'Add State' ? 'STATE' : 'STATION';
    const place = pairs({ station: this.ad_station, state: this.ad_state, type });
    return this.save(this.user.savedfstatephp(place + this.key.pair), 'success');
  }
}
