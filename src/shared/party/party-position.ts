import { inject, Injectable, OnDestroy } from '@angular/core';
import { currentPosition, DevicePosition, isRough } from '../../platform/position';
import { staysHere } from '../../platform/windows';
import { UserService } from '../../session/user/user.service';
import { Coordinate, numberOf, directionsLink, distanceTo } from './distance';

const readings = 3;
const attempts = 5;
/** So long a reading counts when something is saved, and so long a save waits for a newer one. */
const fresh = 60_000;
const patience = 5000;
/** So long a phone's receiver may take to find itself, and only while somebody waits for it. */
const search = 30_000;
/** How browsers say that their user, or the phone, refuses, and that a device found nothing in time. */
const denied = 1;
const timedOut = 3;
export const outOfRange = "you're not inside allowed meter range.";
export const noLocation = 'Location not available';
const onlyRough =
  'This device knows its place only roughly. Please allow precise location for this app, or try outside with a phone.';
const reasons: Record<number, string> = {
  1: "This app may not read your location. Please allow it in your browser's or phone's settings.",
  2: 'location unavailable',
};

/** Tells that a save needs a position: and who has refused his to this app, maybe by one wrong tap, how to allow it. */
export const tellNoLocation = (user: UserService, code?: number): void =>
  code === denied ? void user.showAlert(noLocation, reasons[code]) : user.showtoast(noLocation);

/**
 * Where the device is, and how far from the page's party. Each page provides its own, since the counters live as long
 * as the page.
 */
@Injectable()
export class PartyPosition implements OnDestroy {
  private readonly user = inject(UserService);
  private next?: ReturnType<typeof setTimeout>;
  private readAt = 0;
  private readonly over = new AbortController();
  /** The code of the last reading, where it failed. */
  private failure?: number;
  /** Whether its user is still on the page on which he saved. */
  private isHere = (): boolean => true;

  lat?: number;
  long?: number;
  accuracy?: number;
  party_lat: Coordinate;
  party_long: Coordinate;
  distancekm?: number;
  distancem?: number;
  location_msg = '';
  glink = '';
  got_location: 'YES' | 'NO' = 'NO';
  fetchinglocation: '' | 'START' | 'END' | 'ERROR' = '';
  location_error = '';
  counterError = 0;
  calllocation = 1;
  /** Milliseconds between a failure and the next attempt. */
  pause = 0;
  /** Tells the user the number of each further attempt. */
  counted = false;
  exact = true;
  /** A form that keeps the position hears of each exact reading: others will be measured to it. */
  found?: (position: DevicePosition) => void;

  /** A form needs one reading, and shows how it stands. After a failure it tries again. */
  readOnce(): void {
    this.calllocation = readings;
    this.pause = 3000;
  }

  /** The party to which the distance is shown. One without a position has null, no party at all undefined. */
  measureTo(latitude?: Coordinate, longitude?: Coordinate): void {
    const { lat, long } = this;
    this.party_lat = latitude;
    this.party_long = longitude;
    this.distancekm = this.distancem = undefined;
    this.location_msg = '';
    if (latitude !== undefined && lat !== undefined && long !== undefined) {
      this.diffkm({ latitude: lat, longitude: long });
    }
  }

  /** The first readings of a device are often far off, so some more follow by themselves. */
  async getLocation(): Promise<void> {
    if (this.user.allowed_withoutgps === 'Y') {
      this.got_location = 'NO';
      return;
    }
    if (this.pause) {
      this.fetchinglocation = 'START';
      this.location_error = '';
    }
    try {
      const position = await currentPosition(this.exact, this.found && search, this.over.signal);
      if (!this.found || !isRough(position)) return this.arrived(position);
      this.got_location = 'NO';
      this.fetchinglocation = 'ERROR';
      this.location_error = onlyRough;
    } catch (failure) {
      this.failed(failure as GeolocationPositionError);
    }
  }

  /** Who picks a party has just arrived there: an earlier place counts no more, and some readings follow. */
  arrive(): void {
    this.forget();
    this.calllocation = 0;
    void this.getLocation();
  }

  private forget(): void {
    this.lat = this.long = undefined;
    this.readAt = 0;
    this.glink = '';
  }

  /**
   * Each record says where its user is when it is saved, which may be far from where he opened the page. A device that
   * is only slow leaves the last reading in force; one that refuses leaves none. Who is too far away by a reading of the
   * last minute may have arrived since.
   */
  async bringUpToDate(isTooFar = (): boolean => false): Promise<void> {
    this.isHere = staysHere();
    if (this.user.allowed_withoutgps === 'Y') return;
    // A clock that was ahead may have been set right since.
    if (Math.abs(Date.now() - this.readAt) < fresh && !isTooFar()) return;
    const tooLate = new Promise<undefined>(done => setTimeout(done, patience));
    // Who has refused it may have allowed it since.
    this.failure = undefined;
    try {
      const position = await Promise.race([currentPosition(this.exact), tooLate]);
      if (position) this.arrived(position);
    } catch (failure) {
      const refusal = failure as GeolocationPositionError;
      if (refusal.code === timedOut) return;
      this.forget();
      this.measureTo(this.party_lat, this.party_long);
      this.failed(refusal);
    }
  }

  /**
   * Who is refused at a party's door, since his device knows its place only roughly, can do something about it. While he
   * reads that, it goes on looking.
   */
  tellRefusal(reason: string): void {
    // An alert would lie over the next page.
    if (!this.isHere()) return this.user.showtoast(reason);
    if (reason === noLocation) return tellNoLocation(this.user, this.failure);
    if (reason !== outOfRange || !isRough(this)) return this.user.showtoast(reason);
    void this.user.showAlert(reason, `${onlyRough} It may take half a minute.`);
    currentPosition(this.exact, search, this.over.signal).then(
      position => this.arrived(position),
      () => undefined,
    );
  }

  private arrived(position: DevicePosition): void {
    this.lat = position.latitude;
    this.long = position.longitude;
    this.accuracy = position.accuracy;
    this.readAt = Date.now();
    this.fetchinglocation = 'END';
    this.got_location = 'YES';
    this.location_error = '';
    this.failure = undefined;
    this.found?.(position);
    if (this.party_lat !== undefined) {
      this.diffkm(position);
      this.getdirection();
    }
    if (this.calllocation < readings) {
      this.calllocation++;
      this.again(100);
    }
  }

  private failed({ code, message }: GeolocationPositionError): void {
    // Browsers say it in words of their own, or in none.
    this.location_error = reasons[code] ?? message;
    this.failure = code;
    this.got_location = 'NO';
    this.counterError++;
    // Who has closed the browser's question would have it again at once, and browsers refuse for good after the third.
    const isFinal = code === denied;
    if (isFinal || this.pause || this.counterError === attempts - 1) this.fetchinglocation = 'ERROR';
    if (!isFinal && this.counterError < attempts) this.again(this.pause);
  }

  private again(wait: number): void {
    if (this.over.signal.aborted) return;
    this.next = setTimeout(() => {
      if (this.counted && this.counterError) this.user.showtoast(String(this.counterError));
      void this.getLocation();
    }, wait);
  }

  diffkm(position: DevicePosition): void {
    Object.assign(this, distanceTo(this.party_lat, this.party_long, position));
  }

  /** Keeps the link to the way from here to the party; the page that shows it opens it. */
  getdirection(): void {
    this.glink = '';
    if (this.lat === undefined || this.long === undefined) {
      this.user.showtoast('Unable to get Your Current Location.');
      return;
    }
    if (numberOf(this.party_lat) === undefined || numberOf(this.party_long) === undefined) return;
    const party = `${this.party_lat},${this.party_long}`;
    this.glink = directionsLink(`${this.lat},${this.long}`, party, this.user.maptravelmode);
  }

  /** A slow device may still answer. */
  ngOnDestroy(): void {
    this.over.abort();
    clearTimeout(this.next);
  }
}
