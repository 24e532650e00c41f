import { PartySaveRequest } from './entries';
import { unmarked } from './uploads';

/** A change of a party with what waits of the same party: each holds only what its user has changed. */
export const joined = (queue: PartySaveRequest[], change: PartySaveRequest): PartySaveRequest =>
  Object.assign({}, ...queue.filter(({ party }) => party === change.party).map(unmarked), change) as PartySaveRequest;

/** The queue of changes, with at most one for each party. */
export const withChange = (queue: PartySaveRequest[], change: PartySaveRequest): PartySaveRequest[] => [
  ...queue.filter(({ party }) => party != null && party !== change.party),
  joined(queue, change),
];
