import { GentblRow } from '../session/rows';

/** The follow-up action with which the company's forms begin. */
export const presetAction = (followList: readonly GentblRow[]): string =>
  followList.findLast(({ YREGISTER }) => YREGISTER === 'Y')?.NAME ?? '';
