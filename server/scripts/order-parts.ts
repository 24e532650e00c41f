import { lineAmount } from '../../src/platform/money';
import type { ItemRow } from '../../src/session/rows';
import type { DepartmentRow } from '../../src/session/rows/orders';
import { toInitialCap } from '../../src/platform/text';
import { Call } from '../call';
import type { OrderedLine } from '../tables';

/** One department for each group of the product master. */
export const departments = ({ company }: Call): DepartmentRow[] =>
  [...new Set(company.items.map(({ GRP }) => GRP ?? ''))]
    .filter(Boolean)
    .map(CODE => ({ CODE, TOSHOW: `${toInitialCap(CODE)} department` }));

/** The present category of each item, by its code. Lists of sales use it instead of the category at the time. */
export const categoriesOf = ({ company }: Call): Map<string | null | undefined, string> =>
  new Map(company.items.map(({ CODE, CTG }) => [CODE, CTG ?? '']));

/** Reads posted order lines, and computes their amounts. Returns undefined if a line is invalid or there is none. */
export function orderedLines(
  posted: unknown,
  read: (line: never) => Omit<OrderedLine, 'AMT'>,
): OrderedLine[] | undefined {
  if (!Array.isArray(posted) || !posted.length) return undefined;
  const lines = posted.map(line => read(line as never));
  const sound = ({ NAME, RATE, QNTY }: Omit<OrderedLine, 'AMT'>): boolean => !!NAME && RATE >= 0 && QNTY > 0;
  return lines.every(sound) ? lines.map(line => ({ ...line, AMT: lineAmount(line.RATE, line.QNTY) })) : undefined;
}

/** Whether an item can be ordered. Negative codes belong to tagged copies of items, which only the counter bills. */
export const isOffered = ({ CODE }: ItemRow): boolean => !(Number(CODE) < 0);
