import { getFormatDt } from '../../src/platform/dates';
import type { GentblRow, VisitRow } from '../../src/session/rows';
import { Call, Scripts } from '../call';

/** Visits that were checked in: tasks and follow-ups of the same table have no position. */
const isCheckIn = ({ INTIME }: VisitRow): boolean => !!INTIME;

const groups = (rows: GentblRow[]) => {
  const types = [...new Set(rows.map(({ TYPE }) => TYPE as string))];
  return types.map(TYPE => {
    const DATA = rows.filter(row => row.TYPE === TYPE);
    return { TYPE, NAME: TYPE, COUNT: DATA.length, DATA };
  });
};

function openVisits({ company, user }: Call) {
  const VDATA = company.visits
    .filter(visit => isCheckIn(visit) && visit.USR === user.USR && !visit.OUTTIME)
    .map(visit => {
      const party = company.parties.find(({ PARTY }) => PARTY === visit.PARTY);
      return {
        ...visit,
        COMPNM: company.info.NAME,
        DT: visit.DTTM,
        PARTY_LAT: party?.LATITUDE ?? '',
        PARTY_LONG: party?.LONGITUDE ?? '',
        ALLOWED_MTR: party?.ALLOWED_MTR ?? '',
        ADD1: party?.ADD1 ?? '',
      };
    });
  return { CNT: VDATA.length, SDT: getFormatDt(new Date()), VDATA };
}

/** The user's working day: "Error" means that it has started, as the app must then offer its end. */
function attendance({ company, user }: Call) {
  const today = getFormatDt(new Date());
  const day = company.visits.findLast(
    visit => visit.USR === user.USR && visit.FOLLOWACTION === 'ATTENDANCE' && isCheckIn(visit) && visit.DT === today,
  );
  if (!day) return { status: 'Success', message: '' };
  const state = { datetime: day.DTTM, data: day };
  return day.OUTTIME
    ? { ...state, status: 'Success', message: 'Mark New Attendance', time: day.OUTTIME }
    : { ...state, status: 'Error', message: 'Please Mark Timeout', time: day.INTIME };
}

/** The lists and states that a device keeps for work without a network. */
export const masterScripts: Scripts = {
  'gentbl_offline.php': ({ company }) => groups(company.settings),

  'stationstate_list_ruz.php': ({ company, text }) => ({
    station: company.stations.filter(({ STATE }) => !text('state') || STATE === text('state')),
  }),

  'vwlastcheckin.php': openVisits,
  'check_attend.php': attendance,

  'beatvisit.php': ({ company, user }) => ({
    STATUS: 'success',
    DATA: company.beats.filter(({ USERNM }) => USERNM === user.USR),
  }),
  'beatPlan.php': ({ company }) => ({ STATUS: 'success', DATA: company.beats }),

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
