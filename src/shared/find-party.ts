import { PartyRow } from '../session/rows';

const folded = (text?: string | null): string => (text ?? '').trim().toUpperCase();

/** A party by its name in any case, or else the first whose name holds the text. */
export function findParty(rows: readonly PartyRow[], text: string): PartyRow | undefined {
  const wanted = folded(text);
  if (!wanted) return undefined;
  const exact = rows.find(({ PARTY }) => folded(PARTY) === wanted);
  return exact ?? rows.find(({ PARTY }) => folded(PARTY).includes(wanted));
}
