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

  'beatvisit.php': ({ company, user }) => ({
    STATUS: 'success',
    DATA: company.beats.filter(({ USERNM }) => USERNM === user.USR),
  }),
  'beatPlan.php': ({ company }) => ({ STATUS: 'success', DATA: company.beats }),
};
