import { Injectable } from '@angular/core';
import { DeviceStorage } from '../platform/storage';

export { StorageFailure, StorageTaken } from '../platform/storage';

/** What a user recorded without the service and has not uploaded yet. */
export const queueKeys = [
  'formData',
  'partyFormData',
  'partyMODData',
  'CheckOutData',
  'vts_kotretail',
  'vts_beatplan',
] as const;
export type QueueKey = (typeof queueKeys)[number];

const replaceable = ['login', 'logininfo', 'companyinfo', 'PARTYLIST', 'STATIONSTATELIST', 'GENTBL', 'GENTBL_ONLINE'];

const decoded = (text: string): string => {
  try {
    return atob(text);
  } catch {
    return '';
  }
};

/**
 * The database's user, without the host, which may move. Logins carry both as "name@host" in base64; a bare name stays as
 * it is.
 */
export function databaseUser(connusr: string): string {
  const [, name = connusr] = /^([ -?A-~]+)@[ -~]+$/.exec(decoded(connusr)) ?? [];
  return name;
}

/** A database's user and the app's own, with a slash between them. */
function ownerName(owner: string): string {
  const at = owner.lastIndexOf('/');
  return at < 0 ? owner : databaseUser(owner.slice(0, at)) + owner.slice(at);
}

/** The app's own storage: it knows which entries hold secrets and which must be lists. */
@Injectable({ providedIn: 'root' })
export class AppStorage extends DeviceStorage {
  constructor() {
    super({
      secret: ['login', 'logininfo'],
      withConn: ['formData', 'CheckOutData', 'ATTENDANCE'],
      replaceable,
      lists: [...replaceable, ...queueKeys],
      queues: queueKeys,
      owned: ['PHOTO_TRIPS'],
      ownerName,
    });
  }
}
