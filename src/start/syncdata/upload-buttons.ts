import type { OfflineService } from '../../session/offline/offline.service';
import { QueueKey } from '../../session/storage';

/** A button of the page and the queues that it sends. */
export interface UploadButton {
  name: string;
  keys: QueueKey[];
  main?: boolean;
  /** Only for users who take orders. */
  orders?: boolean;
  start(service: OfflineService): unknown;
}

export const uploadButtons: UploadButton[] = [
  {
    name: 'Upload Orders',
    keys: ['vts_kotretail'],
    orders: true,
    start: async service => {
      // Loads balances and stock again, because other counters may have sold, too.
      if (!(await service.getRetailObject())) return;
      await service.renew('POSGENTBLLIST', 'PRODUCTLIST');
      service.uploaded.next('vts_kotretail');
    },
  },
  {
    name: 'Upload Beat Plan',
    keys: ['vts_beatplan'],
    start: service => void service.getBeatObject(),
  },
  {
    name: 'Upload',
    keys: ['partyFormData', 'formData', 'CheckOutData', 'partyMODData'],
    main: true,
    start: service => void service.uploadVisits(),
  },
];
