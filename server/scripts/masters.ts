import type { GentblRow } from '../../src/session/rows';
import { Scripts } from '../call';

const groups = (rows: GentblRow[]) => {
  const types = [...new Set(rows.map(({ TYPE }) => TYPE as string))];
  return types.map(TYPE => {
    const DATA = rows.filter(row => row.TYPE === TYPE);
    return { TYPE, NAME: TYPE, COUNT: DATA.length, DATA };
  });
};

/** Scripts with the settings and stations that devices store for work without a network. */
export const masterScripts: Scripts = {
  'gentbl_offline.php': ({ company }) => groups(company.settings),

  'stationstate_list_ruz.php': ({ company, text }) => ({
    station: company.stations.filter(({ STATE }) => !text('state') || STATE === text('state')),
  }),
};
