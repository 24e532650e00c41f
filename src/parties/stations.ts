import { pairs, stamp } from '../platform/form';
import { ErrocrRow, StationRow } from '../session/rows';
import { UserService } from '../session/user/user.service';
import { answerOf } from '../shared/request/answer';

type StationReply = { station?: StationRow[] | null } | ErrocrRow[];

/**
 * Loads the company's stations with their states, and tells the user if there are none. `again` is the Retry. Returns
 * undefined after a failure.
 */
export async function askStations(user: UserService, again: () => unknown): Promise<StationRow[] | undefined> {
  const asked = pairs({ STT: '%%', type: 'both', state: user.ifstate }) + stamp();
  const answer = await answerOf(user, user.p_service<StationReply>('stationstate_list_ruz.php', asked), again);
  if (!answer) return undefined;
  if (Array.isArray(answer)) {
    if (answer[0]?.errocr) user.showtoast(answer[0].message ?? '');
    return [];
  }
  return told(user, answer.station, 'No data Found');
}

/** The stations stored on the device. Sync Data downloads them, a login doesn't. */
export const storedStations = async (user: UserService): Promise<StationRow[]> =>
  told(
    user,
    await user.storage.get<StationRow[]>('STATIONSTATELIST'),
    'The stations are not on this device yet. Sync Data loads them.',
  );

function told(user: UserService, rows: StationRow[] | null | undefined, message: string): StationRow[] {
  if (!rows?.length) user.showtoast(message);
  return rows ?? [];
}

/** The first row of each state. */
export function statesOf(rows: StationRow[]): StationRow[] {
  const states = new Map<string, StationRow>();
  for (const row of rows) if (!states.has(row.STATE)) states.set(row.STATE, row);
  return [...states.values()];
}
