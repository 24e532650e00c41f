import type { VisitRow } from '../../session/rows/visits';
import type { UserService } from '../../session/user/user.service';

export interface ShownOnMap {
  /** The map writes the distances that it finds into these rows, not into copies. */
  rows: VisitRow[];
  usr: string;
  day?: string;
  /** "VODASHDET" titles the map "Base Location of" the user, the others "Visited Parties of". */
  mapCalled?: '' | 'ATTENDANCE' | 'VODASHDET';
  /** Shows the places without a route between them, and measures each distance on its own. */
  byDistance?: boolean;
}

export function openMap(user: UserService, { rows, usr, day = '', mapCalled = '', byDistance }: ShownOnMap): void {
  user.gmap_list = rows;
  user.gmap_usr = usr;
  user.gmap_dt = day;
  user.mapCalled = mapCalled;
  user.map_openfrom = '';
  const state = byDistance ? { CALLEDFROM: 'ATTENDANCE', MAPTYPE: 'DISTANCE' } : undefined;
  void user.navCtrl.navigateForward('/gmap', { state });
}
