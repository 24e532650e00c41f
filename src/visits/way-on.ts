import { isBuilt } from '../pages';

/** Where a saved visit leads: the page of the day. */
export const dayPage = (): string => (isBuilt('dashboard') ? '/dashboard' : '/new-task-in');
