import { map, Observable } from 'rxjs';
import { pairs, stamp } from '../../platform/form';
import { inTurn } from '../queues';
import { AnyRow, ErrocrRow, GentblGroup, ItemRow } from '../rows';
import { UserService } from '../user/user.service';
import { changedParties, closedVisits, endedDay, visitedBeats } from './newer-here';

/** A list or a state that the app downloads for work without a network. */
export interface Master {
  key: string;
  list_type: string;
  /** Only for users who take orders. */
  orders?: boolean;
  ask(user: UserService): Observable<unknown>;
  /** The key of the response that is stored. Without it, the whole response is stored. */
  part?: 'data' | 'station' | 'DATA';
  /** An empty response doesn't replace the stored list. */
  filled?: boolean;
  /** Whether a response or its stored part is what was requested, and not an error. */
  expected(stored: never): boolean;
  /** A state is stored even if it is an "Error", because that may say something, such as that the day has started. */
  state?: boolean;
  /** The key of the rows that the Sync Data page counts. */
  rows?: 'VDATA' | 'DATA';
  /** Reads a queue and returns a function that adds its entries to the response. */
  newer?(storage: UserService['storage']): Promise<(stored: never) => unknown>;
  /** Called after a download. */
  use?(user: UserService, stored: never): Promise<void> | void;
  /** The mode of the party list that shows the rows. */
  view?: string;
}

const isList = (value: unknown): boolean => Array.isArray(value) && !(value[0] as ErrocrRow | undefined)?.errocr;
const hasRows = ({ DATA }: AnyRow): boolean => isList(DATA);

/** The user and the company, which some scripts need in addition to the common parameters. */
const who = (user: UserService, own: AnyRow): string =>
  pairs({ LLUSR: user.varUsr, COMPNM: user.varComp, ...own }) + stamp();

/** Removes the passwords from the accounts, because they mustn't be stored on the device. */
const withoutPasswords = (answer: AnyRow): AnyRow => ({
  ...answer,
  DATA: isList(answer['DATA']) ? (answer['DATA'] as AnyRow[]).map(row => ({ ...row, PWD: undefined })) : answer['DATA'],
});

/** Stores the same rows for the pages that read the settings online. */
function useSettings(user: UserService, groups: GentblGroup[]): Promise<void> {
  const rows = groups.flatMap(({ DATA }) => DATA ?? []);
  user.setgentbl_info(rows);
  return user.storage.set('GENTBL_ONLINE', rows);
}

/** Also stores the products for users who work online: otherwise, the next start would bring back the previous ones. */
async function useProducts(user: UserService, items: ItemRow[]): Promise<void> {
  user.allItemsList = items;
  if (user.live_offline === 'LIVE') await inTurn(() => user.storage.set('productinfo', items));
}

/** In the order of the Sync Data page. */
export const masters: Master[] = [
  {
    key: 'PARTYLIST',
    list_type: 'Party',
    ask: user => user.callpartyList(),
    part: 'data',
    expected: isList,
    newer: changedParties,
    view: '',
  },
  {
    key: 'STATIONSTATELIST',
    list_type: 'State/Station',
    ask: user =>
      user.p_service('stationstate_list_ruz.php', pairs({ STT: '%%', type: 'both', state: user.ifstate }) + stamp()),
    part: 'station',
    filled: true,
    expected: isList,
    view: 'STATIONS',
  },
  {
    key: 'GENTBL',
    list_type: 'General Pop-ups',
    ask: user => user.callgentbl(),
    expected: isList,
    view: 'GENERAL POP-UP',
    use: useSettings,
  },
  {
    key: 'SUBADMIN',
    list_type: 'Subadmin Detail',
    ask: user => user.subadmin(pairs({ type: 'CHECKSUBADMIN', loggedinuser: user.varUsr })),
    expected: ({ STATUS }: AnyRow) => STATUS === 'EXISTS' || STATUS === 'NOT EXISTS',
    state: true,
  },
  {
    key: 'ATTENDANCE',
    list_type: 'Attendance Status',
    ask: user => user.checkattend(),
    expected: ({ status }: AnyRow) => !!status,
    state: true,
    newer: endedDay,
  },
  {
    key: 'OnlineCheckOutData',
    list_type: 'Checkout Detail',
    ask: user => user.GetCheckOutList(who(user, { typ: 'CHECKOUT' })),
    expected: ({ VDATA, CNT }: AnyRow) => isList(VDATA) || CNT !== undefined,
    rows: 'VDATA',
    newer: closedVisits,
  },
  {
    key: 'GETDATES',
    list_type: 'Calendar',
    ask: user => user.p_service('getdata_dates.php', who(user, { mode: 'VIEW' })),
    expected: ({ START_DATE }: AnyRow) => !!START_DATE,
    use: user => user.getdates_offline(),
  },
  {
    key: 'PRODUCTLIST',
    list_type: 'Product',
    orders: true,
    ask: user => user.k_item('', '', ''),
    expected: isList,
    view: 'OFFLINE ITEMLIST',
    use: useProducts,
  },
  {
    key: 'DEPARTLIST',
    list_type: 'Department',
    orders: true,
    ask: user => {
      user.sale_purchase = 'SALE';
      return user.k_departpos('SALE', user.k_calledfrom === 'RESTAURANTS' ? 'Y' : 'N');
    },
    expected: isList,
    view: 'DEPARTMENT',
  },
  {
    key: 'CTGLIST',
    list_type: 'Category',
    orders: true,
    ask: user => user.k_posmaster(),
    expected: isList,
    view: 'OFFLINE CTGLIST',
  },
  {
    key: 'POSGENTBLLIST',
    list_type: 'Pos Gentbl',
    orders: true,
    ask: user => user.k_pos_param(),
    expected: ({ STATUS }: AnyRow) => STATUS === 'success',
    view: 'POSGENTBL',
  },
  {
    key: 'VIEWLOTLIST',
    list_type: 'View Lot',
    orders: true,
    ask: user => user.lotView(),
    expected: hasRows,
    rows: 'DATA',
    view: 'VIEWLOT',
  },
  {
    key: 'BEATVISIT',
    list_type: 'Beat Visit',
    orders: true,
    ask: user => user.p_service('beatvisit.php', pairs({ type: 'BEATDET', loginusr: user.varUsr })),
    part: 'DATA',
    expected: isList,
    newer: visitedBeats,
    view: 'BEATVISIT',
  },
  {
    key: 'BEATLIST',
    list_type: 'Beat Plan List',
    orders: true,
    ask: user => user.p_service('beatPlan.php', pairs({ data: '', mode: 'LIST' })),
    expected: hasRows,
    rows: 'DATA',
  },
  {
    key: 'BEATUSER',
    list_type: 'Beat Plan User',
    orders: true,
    ask: user => user.p_service<AnyRow>('createUser.php', who(user, { mode: 'VIEW' })).pipe(map(withoutPasswords)),
    expected: hasRows,
    rows: 'DATA',
  },
];
