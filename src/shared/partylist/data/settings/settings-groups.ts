import { GentblGroup, GentblRow } from '../../../../session/rows';

/** The point-of-sale settings come as one object of lists by name, with a status text beside them. */
export function groupsByName(stored: unknown): GentblGroup[] {
  const lists = Object.entries((stored ?? {}) as Record<string, GentblRow[] | string>);
  return lists
    .flatMap(([NAME, DATA]) => (Array.isArray(DATA) ? { TYPE: NAME, NAME, COUNT: DATA.length, DATA } : []))
    .sort((a, b) => (a.NAME < b.NAME ? -1 : 1));
}
