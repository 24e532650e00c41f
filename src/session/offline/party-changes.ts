import { isOf, rowOfRecord } from '../party-row';
import { newKey } from '../save-key';
import { PartySaveRequest } from './entries';
import { unmarked } from './uploads';

/**
 * A change of a party with what waits of the same party: each holds only what its user has changed. The machines began
 * with what the first of them found.
 */
export function joined(queue: PartySaveRequest[], change: PartySaveRequest): PartySaveRequest {
  const all = [...queue.filter(isOf(rowOfRecord(change))).map(unmarked), change];
  const first = all.find(record => 'contact_table' in record);
  return Object.assign({}, ...all, first && { contact_table_was: first['contact_table_was'] }) as PartySaveRequest;
}

/**
 * The queue of changes, with at most one for each party. It has one key until it leaves: where the answer to an upload was
 * lost, the next one must not undo what colleagues have changed since.
 */
export const withChange = (queue: PartySaveRequest[], change: PartySaveRequest): PartySaveRequest[] => {
  const isIt = isOf(rowOfRecord(change));
  return [
    ...queue.filter(record => record.party != null && !isIt(record)),
    { SAVE_KEY: newKey(), ...joined(queue, change) },
  ];
};
