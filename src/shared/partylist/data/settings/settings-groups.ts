import { GentblGroup, GentblRow } from '../../../../session/rows';

/** Groups the point-of-sale settings, which are stored as one object: lists by their names, and a status text. */
export function groupsByName(stored: unknown): GentblGroup[] {
  const lists = Object.entries((stored ?? {}) as Record<string, GentblRow[] | string>);
  return lists
    .flatMap(([NAME, DATA]) => (Array.isArray(DATA) ? { TYPE: NAME, NAME, COUNT: DATA.length, DATA } : []))
    .sort((a, b) => (a.NAME < b.NAME ? -1 : 1));
}
