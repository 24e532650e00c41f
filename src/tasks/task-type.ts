import { GentblRow } from '../session/rows';
import { NumberedType, numberedType } from '../shared/task/task-number';

/** The tasks of a new type begin at 1. */
export const applyType = (type: GentblRow, user: string): NumberedType => numberedType(type, user, 1);
