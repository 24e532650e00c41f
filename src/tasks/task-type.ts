import { GentblRow } from '../session/rows';
import { NumberedType, numberedType } from '../shared/task/task-number';

/** Returns the call type with the number of the user's next task of this type. An unused type begins with 1. */
export const applyType = (type: GentblRow, user: string): NumberedType => numberedType(type, user, 1);
