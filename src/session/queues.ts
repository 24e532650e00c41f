import { AppStorage } from '../platform/storage';

/** What a user recorded without the server and has not uploaded yet. */
export const queueKeys = ['formData', 'partyFormData', 'partyMODData', 'CheckOutData', 'vts_kotretail', 'vts_beatplan'];

const ownerKey = 'queue_owner';

/**
 * The queues belong to one user of one company database. Whoever comes next neither sees nor uploads them: they are put
 * aside, and come back with their owner. An empty owner is nobody, as after a logout.
 */
export async function giveQueuesTo(owner: string, storage: AppStorage): Promise<void> {
  const last = localStorage.getItem(ownerKey);
  if (last === owner) return;
  if (last) await storage.park(last, queueKeys);
  if (owner) await storage.unpark(owner, queueKeys);
  localStorage.setItem(ownerKey, owner);
}

export const queueOwner = (varCusr: string, varUsr: string): string => `${varCusr}/${varUsr}`;
