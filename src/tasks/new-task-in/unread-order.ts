import { readDate } from '../../platform/dates';
import { VisitRow } from '../../session/rows';

const count = ({ UNREAD }: VisitRow): number => parseInt(UNREAD ?? '', 10);
const latest = ({ MAX_DT }: VisitRow): number => (MAX_DT ? readDate(MAX_DT).getTime() || 0 : 0);

export const isUnread = (row: VisitRow): boolean => count(row) > 0;

/** Puts tasks with unread messages first, the latest one on top. The others keep their order. */
export const unreadFirst = <T extends VisitRow>(rows: readonly T[]): T[] => [
  ...rows.filter(isUnread).sort((a, b) => latest(b) - latest(a)),
  ...rows.filter(row => !isUnread(row)),
];

/**
 * The state of the toggle for "unread first" after a list was loaded. Once the user has used the toggle, lists with
 * unread tasks switch it off and keep the server's order.
 */
export const toggleAfter = (manual: 'Y' | 'N', anyUnread: boolean, on: boolean): boolean =>
  manual === 'N' ? anyUnread || on : on && !anyUnread;
