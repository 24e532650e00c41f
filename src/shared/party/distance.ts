import { pairs } from '../../platform/form';
import { DevicePosition } from '../../platform/position';
import { settings } from '../../platform/settings';

/** A party's latitude or longitude, as the party list holds it. */
export type Coordinate = string | number | null | undefined;

export interface Distance {
  distancekm: number;
  distancem: number;
  location_msg: string;
}

/** A party without a position has "" or "undefined" here, which must not count as 0, a place on the equator. */
export function numberOf(value: Coordinate): number | undefined {
  const number = String(value ?? '').trim() ? Number(value) : NaN;
  return Number.isFinite(number) ? number : undefined;
}

const radians = (angle: number): number => (angle * Math.PI) / 180;
const kmPerDegree = 60 * 1.1515 * 1.609344;

/** The distance from the device to a party, in kilometres with two decimals and in whole metres. */
export function distanceTo(latitude: Coordinate, longitude: Coordinate, device: DevicePosition): Distance {
  const [lat, long] = [numberOf(latitude), numberOf(longitude)];
  // Some parties were saved at 0, 0, which phones reported while they had no position.
  if (lat === undefined || long === undefined || !(lat || long)) {
    return { distancekm: 0, distancem: 0, location_msg: 'Location is not defined with party.' };
  }
  const [party, here] = [radians(lat), radians(device.latitude)];
  const turn = Math.cos(radians(long - device.longitude));
  const cosine = Math.sin(party) * Math.sin(here) + Math.cos(party) * Math.cos(here) * turn;
  // If both places are the same, rounding may make the cosine greater than 1.
  const angle = (Math.acos(Math.min(cosine, 1)) * 180) / Math.PI;
  const distancekm = Math.round(angle * kmPerDegree * 100) / 100;
  return { distancekm, distancem: Math.round(distancekm * 1000), location_msg: '' };
}

/** The distance to the party, as the forms show it. If the party has no position, the text says so instead of 0. */
export function distanceText(
  { distancekm, distancem, location_msg }: Partial<Distance>,
  allowed_mtr: Coordinate,
): string {
  if (location_msg || distancem === undefined) return location_msg ?? '';
  if (distancem >= 1000) return `${distancekm} km away`;
  const allowed = numberOf(allowed_mtr);
  if (allowed === undefined) return `${distancem} mtr`;
  return distancem <= allowed ? `Inside (${distancem} mtr)` : `${distancem} mtr away`;
}

/** A link to the map service's directions from one place to another. */
export const directionsLink = (origin: string, destination: string, travelmode: string): string =>
  `${settings.map_host}/maps/dir/?${pairs({ api: 1, origin, destination, travelmode: travelmode || 'driving' }).slice(1)}`;
