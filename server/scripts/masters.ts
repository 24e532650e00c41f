import type { GentblRow } from '../../src/session/rows';
import { Scripts } from '../call';

const groups = (rows: GentblRow[]) => {
  const types = [...new Set(rows.map(({ TYPE }) => TYPE as string))];
  return types.map(TYPE => {
    const DATA = rows.filter(row => row.TYPE === TYPE);
    return { TYPE, NAME: TYPE, COUNT: DATA.length, DATA };
  });
};

/** The lists and states that a device keeps for work without a network. */
export const masterScripts: Scripts = {
  'gentbl_offline.php': ({ company }) => groups(company.settings),

  'stationstate_list_ruz.php': ({ company, text }) => ({
    station: company.stations.filter(({ STATE }) => !text('state') || STATE === text('state')),
  }),

  'subadmin.php': ({ company, text }) =>
    text('type') === 'CHECKSUBADMIN'
      ? { STATUS: 'NOT EXISTS' }
      : {
          STATUS: 'success',
          DATA: company.users.map(({ USR, PHONE, ACTIVEYN, agent_dealer, EXPTYP, TELE_ID }) => ({
            USR,
            NAME: USR,
            PHONE,
            ACTIVEYN,
            AGENT_DEALER: agent_dealer,
            EXPTYP,
            TELE_ID,
          })),
        },

  'createUser.php': ({ company }) => ({
    STATUS: 'success',
    DATA: company.users.map(({ USR, ACTIVEYN, agent_dealer }) => ({
      USR,
      COMPANY: company.info.NAME,
      ACTIVEYN,
      AGENT_DEALER: agent_dealer,
    })),
  }),
};
