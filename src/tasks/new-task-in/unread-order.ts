import { readDate } from '../../platform/dates';
import { VisitRow } from '../../session/rows';

const count = ({ UNREAD }: VisitRow): number => parseInt(UNREAD ?? '', 10);
const latest = ({ MAX_DT }: VisitRow): number => (MAX_DT ? readDate(MAX_DT).getTime() || 0 : 0);

export const isUnread = (row: VisitRow): boolean => count(row) > 0;

/** Tasks with unread messages first, the latest of them on top; the others keep their places. */
export const unreadFirst = <T extends VisitRow>(rows: readonly T[]): T[] => [
  ...rows.filter(isUnread).sort((a, b) => latest(b) - latest(a)),
  ...rows.filter(row => !isUnread(row)),
];

/** How the toggle of the unread order stands after a list's answer. Once the user has used it, unread rows switch it off. */
export const toggleAfter = (manual: 'Y' | 'N', anyUnread: boolean, on: boolean): boolean =>
  manual === 'N' ? anyUnread || on : on && !anyUnread;
