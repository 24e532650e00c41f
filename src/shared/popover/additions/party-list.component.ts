import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { locationOutline, mapOutline, pricetagOutline } from 'ionicons/icons';
import { pairs } from '../../../platform/form';
import { StationRow } from '../../../session/rows';
import { Panel } from '../panel';

/** Adds a station, a state or a party type to the lists of the party form. */
@Component({
  selector: 'app-party-list-panel',
  templateUrl: './party-list.component.html',
  styleUrl: './party-list.component.scss',
  imports: [FormsModule, IonIcon],
})
export class PartyListComponent extends Panel<'success'> {
  protected readonly code = this.user.calledfor;
  protected ad_state = '';
  protected ad_station = '';
  protected ad_type = '';
  /** The known states that match what is typed, and which of them Enter takes. */
  protected paid_list: StationRow[] = [];
  protected itemnum = 0;

  constructor() {
    super();
    addIcons({ locationOutline, mapOutline, pricetagOutline });
  }

  protected searchState(): void {
    const typed = this.ad_state.toLowerCase();
    const states = this.user.pop_state as Partial<StationRow>[];
    const found = states.filter(({ STATE }) => (STATE ?? '').toLowerCase().includes(typed));
    this.paid_list = typed && this.code === 'Add Station' ? (found as StationRow[]) : [];
    this.itemnum = 0;
  }

  protected move(event: Event, by: number): void {
    if (!this.paid_list.length) return;
    event.preventDefault();
    this.itemnum = (this.itemnum + by + this.paid_list.length) % this.paid_list.length;
  }

  protected take(event: Event, row: StationRow | undefined): void {
    if (!row) return;
    event.preventDefault();
    this.ad_state = row.STATE;
    this.paid_list = [];
  }

  protected add(): Promise<void> {
    if (this.code === 'Add CTG TYPE') {
      return this.save(this.user.saveparty_type(pairs({ new_type: this.ad_type })), 'success');
    }
    const type = this.code === 'Add State' ? 'STATE' : 'STATION';
    const place = pairs({ station: this.ad_station, state: this.ad_state, type });
    return this.save(this.user.savedfstatephp(place), 'success');
  }
}
