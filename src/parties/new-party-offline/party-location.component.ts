import { Component, ElementRef, inject, input, OnInit } from '@angular/core';
import { showPlace } from '../../platform/map';
import { currentPosition } from '../../platform/position';
import { openAddress } from '../../platform/windows';
import { confirmed } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { numberOf } from '../../shared/party/distance';
import { PartyPosition } from '../../shared/party/party-position';
import { PartyForm } from '../../shared/party/party-record';

/**
 * A party's location, read from the device at its site, with a map and directions. Each party in the form gets its own
 * component, so that a late reading of the device never changes another party.
 */
@Component({
  selector: 'app-party-location',
  imports: [FieldComponent, IconComponent],
  template: `
    <button appField="Location" icon="navigate-outline" [disabled]="locked()" (click)="getLocation_platform()">
      <output>{{ location_both }}</output>
      <ion-icon class="read" name="locate-outline" [class.found]="place.got_location === 'YES'" />
    </button>
    @if (isReading) {
      <p class="faint" role="status">
        Fetching Location.. <img src="assets/imgs/loading.svg" width="20" height="20" alt="" />
      </p>
    } @else if (place.location_error) {
      <p class="trouble" role="alert">{{ place.location_error }}</p>
    }
    @if (location_both) {
      <p>
        <button type="button" (click)="seeonmap()">View map</button>
        @if (changes()) {
          <button type="button" (click)="getdirection()">Get Direction</button>
        }
      </p>
    }
    @if (show_map === 'YES') {
      <div id="map-canvas"></div>
    }
  `,
  styleUrl: './party-location.component.scss',
  providers: [PartyPosition],
})
export class PartyLocationComponent implements OnInit {
  private readonly user = inject(UserService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly place = inject(PartyPosition);
  readonly form = input.required<PartyForm>();
  /** Whether the form shows a stored party, to which there can be directions. */
  readonly changes = input(false);
  /** Whether the location can't be changed. The map and the directions stay available. */
  readonly locked = input(false);

  protected show_map: 'YES' | 'NO' = 'NO';

  ngOnInit(): void {
    const { place } = this;
    const party = this.form();
    place.readOnce();
    place.counted = true;
    place.party_lat = party.lat ?? '';
    place.party_long = party.long ?? '';
    place.found = ({ latitude, longitude }) => Object.assign(party, { lat: latitude, long: longitude });
    if (this.changes()) void this.findDevice();
  }

  get isReading(): boolean {
    return this.place.fetchinglocation === 'START';
  }

  protected get location_both(): string {
    const { lat, long } = this.form();
    return numberOf(lat) === undefined || numberOf(long) === undefined ? '' : `${lat}, ${long}`;
  }

  /**
   * Asks before a stored location is replaced. A user who only wants to see it could otherwise move the party to the
   * office by mistake, and nobody could check in at its real site.
   */
  private async mayMove(): Promise<boolean> {
    if (!this.changes() || !this.location_both || this.place.got_location === 'YES') return true;
    return confirmed(this.user, {
      header: 'Move the party here?',
      message: 'Its location becomes the place where you are now.',
      no: 'Keep',
      yes: 'Move',
    });
  }

  protected async getLocation_platform(): Promise<void> {
    // Users who work without GPS have no position to set.
    if (this.user.allowed_withoutgps === 'Y' || !(await this.mayMove())) return;
    this.show_map = 'NO';
    void this.place.getLocation();
  }

  protected seeonmap(): void {
    const [lat, lng] = [Number(this.form().lat), Number(this.form().long)];
    this.show_map = 'YES';
    setTimeout(() => {
      const canvas = this.element.querySelector<HTMLElement>('#map-canvas');
      if (!canvas) return;
      showPlace(canvas, { lat, lng }, 'Your Current Loaction').catch(() => {
        this.show_map = 'NO';
        this.user.internetchecker(() => this.seeonmap(), 'ACTION');
      });
    });
  }

  /**
   * Opens the directions directly in the tap's handler, since browsers may block windows that open later. The party's
   * location isn't changed.
   */
  protected getdirection(): void {
    const { place, user } = this;
    place.getdirection();
    if (place.glink) openAddress(place.glink);
    else if (place.lat !== undefined) user.showtoast('Unable to get Party Location.');
    void this.findDevice();
  }

  /**
   * Reads the device's position in advance, as the start of the directions. Only the button "Location" changes the
   * party's location.
   */
  private async findDevice(): Promise<void> {
    if (this.user.allowed_withoutgps === 'Y') return;
    const here = await currentPosition().catch(() => undefined);
    this.place.lat = here?.latitude;
    this.place.long = here?.longitude;
  }
}
