import { modals } from '../pages';
import { ModalName } from './overlays.service';

/** The task editor belongs to a room of its own. Until it stands, the controls that open it stay hidden. */
export const taskEditor = 'addtask-modal' as ModalName;
export const canEditTasks = (): boolean => taskEditor in modals;
