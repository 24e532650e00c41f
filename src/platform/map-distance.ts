import type { Position } from './map-types';

const radians = (angle: number): number => (angle * Math.PI) / 180;
const earthRadius = 6_371_000;

/** The beeline between two places in whole metres. */
export function beeline(from: Position, to: Position): number {
  const [lat, lng] = [radians(to.lat - from.lat), radians(to.lng - from.lng)];
  const part =
    Math.sin(lat / 2) ** 2 + Math.cos(radians(from.lat)) * Math.cos(radians(to.lat)) * Math.sin(lng / 2) ** 2;
  return Math.round(2 * earthRadius * Math.asin(Math.min(1, Math.sqrt(part))));
}
