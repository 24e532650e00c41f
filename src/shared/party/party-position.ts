import { inject, Injectable, OnDestroy } from '@angular/core';
import { currentPosition, DevicePosition, isRough } from '../../platform/position';
import { staysHere } from '../../platform/windows';
import { UserService } from '../../session/user/user.service';
import { Coordinate, numberOf, directionsLink, distanceTo } from './distance';

const readings = 3;
const attempts = 5;
/** In milliseconds: how old a position may be when something is saved, and how long a save waits for a newer one. */
const fresh = 60_000;
const patience = 5000;
/** How long to wait for a phone's exact position, in milliseconds. Phones look for it only while an app waits. */
const search = 30_000;
/** The browser's error codes for a refusal by the user or the phone, and for a device that found nothing in time. */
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

/** Tells the user that a save needs a position, and how to allow it if they denied access, maybe by a wrong tap. */
export const tellNoLocation = (user: UserService, code?: number): void =>
  code === denied ? void user.showAlert(noLocation, reasons[code]) : user.showtoast(noLocation);

/**
 * The device's position and its distance from the page's party. Each page provides its own instance, since the counters
 * last as long as the page.
 */
@Injectable()
export class PartyPosition implements OnDestroy {
  private readonly user = inject(UserService);
  private next?: ReturnType<typeof setTimeout>;
  private readAt = 0;
  private readonly over = new AbortController();
  /** The error code of the last reading, if it failed. */
  private failure?: number;
  /** Whether the user is still on the page on which they saved. */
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
  /** Shows the user the number of each further attempt. */
  counted = false;
  exact = true;
  /**
   * For forms that store the position as that of a party. Called only with exact readings, since distances to the party
   * are measured from it.
   */
  found?: (position: DevicePosition) => void;

  /** For forms that need only one reading and show its progress. After a failure, the position is read again. */
  readOnce(): void {
    this.calllocation = readings;
    this.pause = 3000;
  }

  /** Sets the party to which the distance is shown: null for a party without a position, undefined for no party. */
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

  /** Reads the position. The first readings are often far off, so a few more follow automatically. */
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

  /** Called when the user picks a party, as they have just arrived there: reads the position anew. */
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
   * Call this before a record is saved, since the user may be far from where they opened the page. If the device is
   * only slow, the last reading is kept; if it refuses, there is none. If `isTooFar` returns true, even a reading of
   * the last minute is replaced, since the user may have arrived since then.
   */
  async bringUpToDate(isTooFar = (): boolean => false): Promise<void> {
    this.isHere = staysHere();
    if (this.user.allowed_withoutgps === 'Y') return;
    // `readAt` is in the future if the device's clock was ahead and has been corrected since.
    if (Math.abs(Date.now() - this.readAt) < fresh && !isTooFar()) return;
    const tooLate = new Promise<undefined>(done => setTimeout(done, patience));
    // The user may have allowed access since the last failure.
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
   * Tells the user why a save was refused. If the device knows its position only roughly, the user may well be at the
   * party: an alert then says what to do, and meanwhile a better position is searched for.
   */
  tellRefusal(reason: string): void {
    // The user has left the page: an alert would cover the next one.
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
    // Each browser has its own message for this, or none.
    this.location_error = reasons[code] ?? message;
    this.failure = code;
    this.got_location = 'NO';
    this.counterError++;
    // After a refusal there is no further attempt: the browser would ask the user again at once, and after the third
    // time it refuses for good.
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

  /** Sets `glink`, the link to the directions from here to the party. */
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

  /** Stops everything that is still waiting for a slow device. */
  ngOnDestroy(): void {
    this.over.abort();
    clearTimeout(this.next);
  }
}
