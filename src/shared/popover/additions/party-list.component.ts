import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { pairs } from '../../../platform/form';
import { filter, removeDuplicates } from '../../../platform/rows';
import { OfflineService } from '../../../session/offline/offline.service';
import { AppStorage } from '../../../session/storage';
import { BusyDirective } from '../../controls/busy.directive';
import { FieldComponent } from '../../controls/field.component';
import { RowKeysDirective } from '../../table/row-keys.directive';
import { Panel } from '../panel';

/** Adds a station, a state or a party type to the lists of the party form. */
@Component({
  selector: 'app-party-list-panel',
  templateUrl: './party-list.component.html',
  styleUrl: './party-list.component.scss',
  imports: [BusyDirective, FieldComponent, FormsModule, RowKeysDirective],
})
export class PartyListComponent extends Panel<'success'> {
  private readonly storage = inject(AppStorage);
  private readonly offservice = inject(OfflineService);
  protected readonly code = this.user.calledfor;
  protected ad_state = '';
  protected ad_station = '';
  protected ad_type = '';
  /** The opener's rows repeat each state for all of its stations. */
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

  /** Closes the list when the focus leaves it, since it covers the next field. */
  protected leaveSearch({ currentTarget, relatedTarget }: FocusEvent): void {
    if (!(currentTarget as HTMLElement).contains(relatedTarget as Node | null)) this.paid_list = [];
  }

  protected add(): Promise<void> {
    if (this.code === 'Add CTG TYPE') {
      const new_type = this.ad_type.trim();
      const request = this.user.saveparty_type(pairs({ new_type }) + this.key.pair);
      return this.save(request, 'success', () => this.keepType(new_type));
    }
    const type = this.code === 'Add State' ? 'STATE' : 'STATION';
    const place = { station: this.ad_station.trim(), state: this.ad_state.trim() };
    const request = this.user.savedfstatephp(pairs({ ...place, type }) + this.key.pair);
    return this.save(request, 'success', () => this.keepPlace(place.state, place.station));
  }

  // Without a network, the party form accepts only values from the downloaded lists, so new ones are added to these

  private async keepPlace(STATE: string, STATION: string): Promise<void> {
    if (!(await this.storage.has('STATIONSTATELIST'))) return;
    await this.offservice.updateList('STATIONSTATELIST', rows => [...rows, { STATE, STATION }]);
  }

  private async keepType(NAME: string): Promise<void> {
    if (!(await this.storage.has('GENTBL'))) return;
    const TYPE = 'WEBDEALER CTG';
    await this.offservice.updateList('GENTBL', groups => {
      const held = groups.find(group => group.TYPE === TYPE);
      const DATA = [...(held?.DATA ?? []), { TYPE, NAME, PRODISC: '' }];
      return [...groups.filter(group => group !== held), { TYPE, NAME: TYPE, ...held, COUNT: DATA.length, DATA }];
    });
  }
}
