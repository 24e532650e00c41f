import type { VisitRow } from '../../session/rows/visits';
import type { UserService } from '../../session/user/user.service';

export interface ShownOnMap {
  /** The map writes the distances that it finds into these very rows. */
  rows: VisitRow[];
  usr: string;
  day?: string;
  /** "VODASHDET" heads the map as the base of the user's days. */
  mapCalled?: '' | 'ATTENDANCE' | 'VODASHDET';
  /** Measures the ways one by one, in place of the driving route. */
  byDistance?: boolean;
}

/** Opens the map page over these places. */
export function openMap(user: UserService, { rows, usr, day = '', mapCalled = '', byDistance }: ShownOnMap): void {
  user.gmap_list = rows;
  user.gmap_usr = usr;
  user.gmap_dt = day;
  user.mapCalled = mapCalled;
  user.map_openfrom = '';
  const state = byDistance ? { CALLEDFROM: 'ATTENDANCE', MAPTYPE: 'DISTANCE' } : undefined;
  void user.navCtrl.navigateForward('/gmap', { state });
}
