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
 * Where a party is: read from the device that stands there, shown on a map, with the way to it. It lives as long as the
 * form of its party: a slow device may answer when another one stands there.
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
  /** A party that is there already can be travelled to. */
  readonly changes = input(false);
  /** Who may not change a party finds the way to it all the same. */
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

  /** Who only wants to see where a party is must not move it to his desk: nobody could check in at its door any more. */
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
    // Who works without a position has none to give.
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

  /** It opens within the tap, since a browser may block what opens later. The party stays where it is. */
  protected getdirection(): void {
    const { place, user } = this;
    place.getdirection();
    if (place.glink) openAddress(place.glink);
    else if (place.lat !== undefined) user.showtoast('Unable to get Party Location.');
    void this.findDevice();
  }

  /** The way begins where the device is: that is read ahead. Only "Location" moves the party there. */
  private async findDevice(): Promise<void> {
    if (this.user.allowed_withoutgps === 'Y') return;
    const here = await currentPosition().catch(() => undefined);
    this.place.lat = here?.latitude;
    this.place.long = here?.longitude;
  }
}
