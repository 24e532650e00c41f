import { Injectable } from '@angular/core';
import { DeviceStorage } from '../platform/storage';

export { StorageFailure, StorageTaken } from '../platform/storage';

/** The storage keys of the queues: what the user recorded offline and hasn't uploaded yet. */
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
 * Returns the database user of a login's `connusr`, which is either "name@host" in base64 or the bare name. The host is
 * left out because the database may move to another one.
 */
export function databaseUser(connusr: string): string {
  const [, name = connusr] = /^([ -?A-~]+)@[ -~]+$/.exec(decoded(connusr)) ?? [];
  return name;
}

/** Converts an owner, "database user/app user", to its present form, without the host of the database. */
function ownerName(owner: string): string {
  const at = owner.lastIndexOf('/');
  return at < 0 ? owner : databaseUser(owner.slice(0, at)) + owner.slice(at);
}

/** The device storage with the app's keys: which entries hold secrets, which must be lists and which are queues. */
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
