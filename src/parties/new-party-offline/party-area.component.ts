import { Component, effect, ElementRef, inject, input, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { StationRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { PartyForm } from '../../shared/party/party-record';
import { PlaceKind, StationSearch } from './station-search';
import type { IconName } from '../../shared/controls/icons';

interface AreaField {
  kind: PlaceKind;
  name: 'station' | 'state';
  title: 'Station' | 'State';
  icon: IconName;
}

/** The fields for a party's station and state. They suggest the company's known ones while the user types. */
@Component({
  selector: 'app-party-area',
  imports: [FieldComponent, FormsModule, IconButtonComponent],
  templateUrl: './party-area.component.html',
  styleUrl: './party-area.component.scss',
})
export class PartyAreaComponent {
  private readonly user = inject(UserService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly form = input.required<PartyForm>();
  readonly locked = input(false);
  readonly stationlabel = input('Station');
  /** Whether the user's own station is preset. Then there are no suggestions. */
  readonly settled = input(false);
  readonly added = output<{ event: Event; type: 'Station' | 'State' }>();

  protected readonly search = new StationSearch();
  /** The focused field, which is the only one with a hint about the search. */
  protected entered?: PlaceKind;
  private leaving?: ReturnType<typeof setTimeout>;
  protected readonly fields: AreaField[] = [
    { kind: 'STATION', name: 'station', title: 'Station', icon: 'location-outline' },
    { kind: 'STATE', name: 'state', title: 'State', icon: 'map-outline' },
  ];

  constructor() {
    effect(() => {
      const { state, station } = this.form();
      this.search.known(state, station);
      this.search.hide();
    });
  }

  protected isOpen = ({ kind }: AreaField): boolean =>
    this.search.showpopup && this.search.call_list_type === kind && !this.form().tag_attend && !this.settled();

  protected search_stt(text: string, kind: PlaceKind): void {
    clearTimeout(this.leaving);
    this.search.search_stt(text, kind, this.user.stationlist);
    // A phone's keyboard leaves little room below the field.
    setTimeout(() => this.element.querySelector('.suggestions')?.scrollIntoView({ block: 'nearest' }));
  }

  protected pop_click(row: StationRow): void {
    Object.assign(this.form(), this.search.pop_click(row));
  }

  /** Hides the suggestions when the field loses the focus. The delay lets a tap on a suggestion come first. */
  protected leave(): void {
    this.entered = undefined;
    this.leaving = setTimeout(() => this.search.hide(), 200);
  }
}
