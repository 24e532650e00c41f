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

  'P_departlist_pos_app.php': () => [
    {
      DEPART: [
        { CODE: 'R1', DEPTT: 'Retail', UNIT: 'PCS', CHK3: 'N', FLD3: 'RATE', MXDT: '', PYMT: 'Y', PICK: 'SALE' },
        { CODE: 'W1', DEPTT: 'Wholesale', UNIT: 'BOX', CHK3: 'N', FLD3: 'RATE1', MXDT: '', PYMT: 'Y', PICK: 'SALE' },
      ],
      BANK_LIST: [],
      STOCKCHK: '',
      VAL: 'N',
      POS_DISCPWD: [],
      POS_CUST_CHK: [{ NAME: 'N' }],
    },
  ],
  'P_pos_master.php': ({ company }) =>
    [...new Set(company.items.map(({ CTG }) => CTG))].map(CTG => ({
      CTG,
      CIMGS: company.categoryPictures[CTG ?? ''] ?? null,
    })),
  'P_pos_params.php': () => ({
    STATUS: 'success',
    'DISCOUNT LIMIT': [{ NAME: 'DISCOUNT', PERCENT: '15' }],
    'RETAIL POS QUANTITY': [{ NAME: 'Y' }],
    'MEMBER TYPE': [{ NAME: 'N' }],
  }),
  'P_viewLot.php': ({ company }) => {
    const DATA = company.items.slice(0, 6).map(({ CODE, NAME }, i) => ({
      SNO: String(i + 1),
      LOTNO: `L-${240 + i}`,
      REM: '',
      EXPIRYDT: '31-DEC-2035',
      ICODE: CODE,
      NAME,
    }));
    return { DATA, MAXSNO: [{ MAXSNO: String(DATA.length) }] };
  },
};
