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
    });
  }
}
