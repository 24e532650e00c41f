import { lineAmount } from '../../src/platform/money';
import type { ItemRow } from '../../src/session/rows';
import type { DepartmentRow } from '../../src/session/rows/orders';
import { toInitialCap } from '../../src/platform/text';
import { Call } from '../call';
import type { OrderedLine } from '../tables';

/** Each group of the product master has its department. */
export const departments = ({ company }: Call): DepartmentRow[] =>
  [...new Set(company.items.map(({ GRP }) => GRP ?? ''))]
    .filter(Boolean)
    .map(CODE => ({ CODE, TOSHOW: `${toInitialCap(CODE)} department` }));

/** The category of each item by its code, as it is now: lists of what was sold go by it. */
export const categoriesOf = ({ company }: Call): Map<string | null | undefined, string> =>
  new Map(company.items.map(({ CODE, CTG }) => [CODE, CTG ?? '']));

/** The lines as they are kept: the amounts are worked out here. Nothing where one of them can't be meant. */
export function orderedLines(
  posted: unknown,
  read: (line: never) => Omit<OrderedLine, 'AMT'>,
): OrderedLine[] | undefined {
  if (!Array.isArray(posted) || !posted.length) return undefined;
  const lines = posted.map(line => read(line as never));
  const sound = ({ NAME, RATE, QNTY }: Omit<OrderedLine, 'AMT'>): boolean => !!NAME && RATE >= 0 && QNTY > 0;
  return lines.every(sound) ? lines.map(line => ({ ...line, AMT: lineAmount(line.RATE, line.QNTY) })) : undefined;
}

/** Codes below zero are the tagged twins of other items: only the counter bills them. */
export const isOffered = ({ CODE }: ItemRow): boolean => !(Number(CODE) < 0);
