import { getFormatDt } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { settings } from '../../platform/settings';
import { GentblRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { Coordinate, Distance, numberOf } from '../party/distance';
import { tellChat } from '../task/notices';

/** Where a visit was recorded, and where its party is. */
export interface VisitPlace extends Partial<Distance> {
  lat?: Coordinate;
  long?: Coordinate;
  party_lat?: Coordinate;
  party_long?: Coordinate;
  /**
   * The party's distance limit. Without one, messages leave out distances of less than a kilometre. The visit forms
   * pass 0 for a party without a limit, so that their messages contain these distances, too.
   */
  allowed_mtr?: Coordinate;
}

export interface VisitNews {
  /** What happened. The company's and the user's name are put before it. */
  text: string;
  party: string;
  /** The labels of the party's place ("Base Location", "Location") and of the user's ("Check-In Location"). */
  partyPlace: string;
  ownPlace: string;
}

/** The address of a map with one marker: a picture, or without a key, which pictures need, the map service's page. */
const mapPicture = (latitude: Coordinate, longitude: Coordinate, key: string): string =>
  key
    ? `${settings.map_host}/maps/api/staticmap?size=640x640&sensor=false&markers=color:red%7C${latitude},${longitude}${pairs({ key })}`
    : `${settings.map_host}/maps/search/?api=1&query=${latitude},${longitude}`;

/**
 * "460 mtr" or "1.23 km". Undefined if the distance is unknown or exactly a kilometre. Below that, it is also undefined
 * if the party has no limit, or if the distance is exactly at the limit.
 */
export function distanceLabel({ distancem, distancekm, location_msg, allowed_mtr }: VisitPlace): string | undefined {
  if (location_msg || distancem === undefined || distancem === 1000) return undefined;
  if (distancem > 1000) return `${distancekm} km`;
  const allowed = numberOf(allowed_mtr);
  return allowed === undefined || allowed === distancem ? undefined : `${distancem} mtr`;
}

/** Hour and minute as in the messages: 9:7 */
export const shortTime = (now: Date): string => `${now.getHours()}:${now.getMinutes()}`;

/** The messages about a visit: what happened and, if there is a distance to tell, maps of the party and the user. */
export function visitTexts(user: UserService, { text, party, partyPlace, ownPlace }: VisitNews, place: VisitPlace) {
  const head = user.tele_compname == null ? '' : `[${user.tele_compname}]`;
  const main = `${head} \n${user.varUsr} ${text}`;
  const label = user.allowed_withoutgps === 'Y' ? undefined : distanceLabel(place);
  if (!label) return [main];
  const [partyMap, ownMap] = [
    mapPicture(place.party_lat, place.party_long, user.api_key),
    mapPicture(place.lat, place.long, user.api_key),
  ];
  return [
    `${main}\n \n ${partyPlace} (${party})\n${partyMap}`,
    `${head} \n${user.varUsr} ${ownPlace}(${label}) \n${ownMap}`,
  ];
}

/** Sends the messages about a visit to each row's chat, in their order. */
export function tellOfVisit(user: UserService, rows: GentblRow[], news: VisitNews, place: VisitPlace): void {
  const texts = visitTexts(user, news, place);
  for (const { PRODISC } of rows) for (const text of texts) tellChat(user, PRODISC, text);
}

export const attendanceNews = (party: string, followdt: string, now = new Date()): VisitNews => ({
  text: `has marked attendence on ${followdt} at ${shortTime(now)}`,
  party,
  partyPlace: 'Base Location',
  ownPlace: 'Attendance In Location',
});

export function leaveNews(party: string, from: string, to: string, now = new Date()): VisitNews {
  const today = getFormatDt(now);
  const period = from === to ? `of ${from} on ${today}` : `from ${from} to ${to} on ${today}`;
  return {
    text: `has marked Leave ${period} at ${shortTime(now)}`,
    party,
    partyPlace: 'Base Location',
    ownPlace: 'Leave marking Location',
  };
}

export interface VisitTold {
  party: string;
  party_station?: string | null;
  remark: string;
  calltype?: string;
}

export const checkInNews = ({ party, party_station, remark, calltype }: VisitTold, now = new Date()): VisitNews => ({
  text:
    `has checked-in in party ${party} station is ${party_station} at ${getFormatDt(now)} ${shortTime(now)} , ` +
    `Current Call Type is ${calltype} Remark is ${remark}`,
  party,
  partyPlace: 'Location',
  ownPlace: 'Check-In Location',
});

export const checkOutNews = ({ party, party_station, remark }: VisitTold, now = new Date()): VisitNews => ({
  text: `has Check-Out from party ${party} station is ${party_station} at ${getFormatDt(now)} ${shortTime(now)} Remark is ${remark}`,
  party,
  partyPlace: 'Location',
  ownPlace: 'Check-Out Location',
});

export const dayOutNews = (party: string, now = new Date()): VisitNews => ({
  text: `has marked Check-Out from ${party} at ${getFormatDt(now)} ${shortTime(now)}`,
  party,
  partyPlace: 'Base Location',
  ownPlace: 'Attendance Out Location',
});
