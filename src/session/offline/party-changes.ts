import { isOf, rowOfRecord } from '../party-row';
import { newKey } from '../save-key';
import { PartySaveRequest } from './entries';
import { unmarked } from './uploads';

/**
 * Merges a change of a party with its queued changes, which hold only the fields that the user changed. The machines
 * before the change (`contact_table_was`) are those of the first change.
 */
export function joined(queue: PartySaveRequest[], change: PartySaveRequest): PartySaveRequest {
  const all = [...queue.filter(isOf(rowOfRecord(change))).map(unmarked), change];
  const first = all.find(record => 'contact_table' in record);
  return Object.assign({}, ...all, first && { contact_table_was: first['contact_table_was'] }) as PartySaveRequest;
}

/**
 * Adds a change to the queue, which has one entry for each party. The entry keeps its key until it is uploaded: if the
 * response gets lost, the server recognizes the next upload and doesn't undo what colleagues have changed since.
 */
export const withChange = (queue: PartySaveRequest[], change: PartySaveRequest): PartySaveRequest[] => {
  const isIt = isOf(rowOfRecord(change));
  return [
    ...queue.filter(record => record.party != null && !isIt(record)),
    { SAVE_KEY: newKey(), ...joined(queue, change) },
  ];
};
