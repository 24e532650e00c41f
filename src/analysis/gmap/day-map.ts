import { inject, Injectable, signal } from '@angular/core';
import { onlyTime } from '../../platform/dates';
import { filled } from '../../platform/form';
import { addMarker, distancesCount, mapService, metric, plainPosition } from '../../platform/map';
import type { Directions, DistanceMatrix, MapService, Position } from '../../platform/map-types';
import type { MapRow } from '../../session/rows/analysis';
import type { StatusReply } from '../../session/rows/common';
import { UserService } from '../../session/user/user.service';
import { cal_dist, keepLeg, Leg, missingLegs, oneDecimal, routeRuns, showLeg } from './day-distances';

const line = { strokeColor: '#4A148C', strokeOpacity: 0.8, strokeWeight: 3 };
/** The pause between two requests, in milliseconds. The map service refuses too many distances at once. */
const pause = 8000;

export const placeOf = ({ LATITUDE, LONGITUDE }: MapRow): Position => ({
  lat: Number(LATITUDE),
  lng: Number(LONGITUDE),
});

/** Draws a user's day on a map and measures its distances. A new drawing cancels the previous one. */
@Injectable()
export class DayMap {
  private readonly user = inject(UserService);
  private drawing = 0;
  readonly measuring = signal(false);
  /** The total distance in kilometres, with one decimal. */
  readonly distance_tot = signal(0);
  /** The driving time; empty if the route doesn't tell it. */
  readonly pdist_time_show = signal('');

  private async begin(element: HTMLElement, rows: MapRow[]) {
    const own = ++this.drawing;
    this.distance_tot.set(0);
    this.pdist_time_show.set('');
    this.measuring.set(false);
    const service = await mapService();
    const map = new service.Map(element, { center: placeOf(rows[0]), zoom: 13, mapTypeId: 'roadmap' });
    return { service, map, isCurrent: () => own === this.drawing };
  }

  /** Draws the driving route through all rows. Returns false if the map service refuses or a newer drawing began. */
  async drawRoute(element: HTMLElement, rows: MapRow[], withLegs: boolean): Promise<boolean> {
    const { service, map, isCurrent } = await this.begin(element, rows);
    if (rows.length === 1) await addMarker(placeOf(rows[0]), 1, map, 'X');
    let [metres, seconds, place] = [0, 0, 0];
    for (const run of routeRuns(rows)) {
      const { directions, status } = await route(service, run.map(placeOf));
      if (!isCurrent()) return false;
      if (status !== 'OK' || !directions) {
        void this.user.showAlert('', `Directions request failed due to ${status}`);
        return false;
      }
      const look = { map, suppressMarkers: true, suppressInfoWindows: true, polylineOptions: line };
      new service.DirectionsRenderer({ ...look, preserveViewport: place > 0 }).setDirections(directions);
      const [{ legs }] = directions.routes;
      if (!place) await addMarker(plainPosition(legs[0].start_location), 1, map, legs[0].start_address);
      for (const leg of withLegs ? legs : []) {
        showLeg(rows[++place], leg);
        metres += leg.distance?.value ?? 0;
        seconds += leg.duration?.value ?? 0;
        await addMarker(plainPosition(leg.end_location), place + 1, map, leg.end_address);
      }
    }
    if (!isCurrent()) return false;
    this.distance_tot.set(oneDecimal(metres));
    if (seconds) this.pdist_time_show.set(onlyTime(new Date(2000, 0, 1, 0, 0, seconds)));
    if (place) this.store(rows, missingLegs(rows).length > 0);
    return true;
  }

  /** Draws a marker for each row, without a route. Requests only those distances that were never measured. */
  async drawDistances(element: HTMLElement, rows: MapRow[], isPart: boolean): Promise<void> {
    const { service, map, isCurrent } = await this.begin(element, rows);
    await Promise.all(rows.map((row, i) => addMarker(placeOf(row), i + 1, map, 'X')));
    const batches = missingLegs(rows);
    this.measuring.set(batches.length > 0);
    let metres = 0;
    for (const [i, legs] of batches.entries()) {
      if (i) await new Promise(done => setTimeout(done, pause));
      if (!isCurrent()) return;
      const { matrix, status } = await distances(service, legs);
      // Measured distances are stored even if the map shows something else by now.
      if (status === 'OK' && matrix) {
        legs.forEach(({ to }, k) => (metres += keepLeg(to, matrix.rows[k]?.elements[k]?.distance?.value)));
        this.store(rows, true);
      }
      if (!isCurrent()) return;
      this.distance_tot.set(oneDecimal(metres));
      if (status === 'OK') continue;
      this.measuring.set(false);
      return void this.user.showAlert('', `Error with distance matrix : ${status}`);
    }
    this.distance_tot.set(oneDecimal(cal_dist(rows, isPart)));
    this.measuring.set(false);
  }

  /** Saves the distances. Travel is paid by them, so a sketched map's beelines may not count: see `distancesCount`. */
  private store(rows: MapRow[], areNew: boolean): void {
    if (!distancesCount()) return;
    this.user.p_service<StatusReply>('upd_distance.php', filled({ data: JSON.stringify(rows) })).subscribe({
      next: answer => {
        if (areNew) this.user.distance_saves++;
        if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? '');
      },
      // A failure does no harm: what the server doesn't know is measured again another time.
      error: () => undefined,
    });
  }
}

const route = ({ DirectionsService }: MapService, places: Position[]) =>
  new Promise<{ directions: Directions | null; status: string }>(done => {
    const [origin, destination] = [places[0], places[places.length - 1]];
    const waypoints = places.slice(1, -1).map(location => ({ location, stopover: true }));
    new DirectionsService().route(
      { origin, destination, waypoints, travelMode: 'DRIVING', unitSystem: metric },
      (directions, status) => done({ directions, status }),
    );
  });

const distances = ({ DistanceMatrixService }: MapService, legs: Leg[]) =>
  new Promise<{ matrix: DistanceMatrix | null; status: string }>(done => {
    const [origins, destinations] = [legs.map(({ from }) => placeOf(from)), legs.map(({ to }) => placeOf(to))];
    new DistanceMatrixService().getDistanceMatrix(
      { origins, destinations, travelMode: 'DRIVING', unitSystem: metric },
      (matrix, status) => done({ matrix, status }),
    );
  });
