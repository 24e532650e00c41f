import { GentblRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import type { IconName } from '../../shared/controls/icons';

export interface Tile {
  /** The code of the page that a tap opens. "attendance" opens none: the day is marked on the dashboard itself. */
  code: string;
  caption: string;
  icon: IconName;
  /** The tile's number in the company's settings, which can rename the tile. */
  id?: string;
  dimmed?: boolean;
}

type Settings = Pick<
  UserService,
  'app_type' | 'nomachine' | 'disable_checkout' | 'disable_expense' | 'sale_order' | 'complaint_allowed'
>;

const visits: Record<string, [caption: string, icon: IconName]> = {
  COMPLAINT: ['Complaint', 'construct-outline'],
  TASK: ['Task', 'checkbox-outline'],
  PROJECT: ['Project', 'briefcase-outline'],
  OPTION: ['Project', 'location-outline'],
};
const visit: [string, IconName] = ['Check-In', 'location-outline'];

function allTiles(user: Settings): Tile[] {
  const { app_type, nomachine, disable_checkout, disable_expense, sale_order } = user;
  const [caption, icon] = visits[app_type] ?? visit;
  const [task, marketing] = [app_type === 'TASK', app_type === 'MARKETING'];
  const noExpense = app_type === 'COMPLAINT' || disable_expense === 'Y' || nomachine === 'Y';
  const first: Tile = { code: task ? 'home' : 'visit', caption, icon, id: '1', dimmed: nomachine !== 'N' };
  const sale: Tile = { code: 'saleorder', caption: 'Sale/View Order', icon: 'cart-outline', id: '5' };
  const own: Tile[] = task
    ? [
        { code: 'followup', caption: 'Follow-up', icon: 'calendar-outline', id: '2' },
        { code: 'ANALYSIS', caption: 'Analysis', icon: 'pie-chart-outline' },
        { code: 'task_sts', caption: 'Task Status', icon: 'stats-chart-outline', id: '4' },
      ]
    : [
        {
          code: 'checkout',
          caption: 'Check-Out',
          icon: 'log-out-outline',
          id: '2',
          dimmed: disable_checkout !== 'N' || nomachine !== 'N',
        },
        { code: 'attendance', caption: 'Attendance', icon: 'finger-print-outline' },
        { code: 'expenses', caption: 'My Expense', icon: 'wallet-outline', id: '4', dimmed: noExpense },
      ];
  const messages: Tile = { code: 'sendwhatsapp', caption: 'Messages', icon: 'chatbubbles-outline' };
  return [first, ...own, ...(sale_order === 'Y' ? [sale] : []), ...(marketing ? [messages] : [])];
}

/** The tiles of the user's edition, with the names that the company has given them. */
export function tilesOf(user: Settings, names: GentblRow[]): Tile[] {
  const named = (id?: string) => names.findLast(({ PRODISC }) => PRODISC && PRODISC === id)?.NAME;
  return allTiles(user).map(tile => ({ ...tile, caption: named(tile.id) ?? tile.caption }));
}

/** In some editions all users may add a party, in the others only those who may register complaints. */
export const mayAddParty = ({ app_type, complaint_allowed, nomachine }: Settings): boolean =>
  nomachine === 'N' && (['DORVIK', 'MARKETING', 'TASK', 'SUPERVISOR'].includes(app_type) || complaint_allowed === 'Y');

const titles: Record<string, string> = {
  DORVIK: 'Velmora Dorvik',
  SUPERVISOR: 'Velmora Patrol Supervisor',
  COMPLAINT: 'Velmora Complaints',
  MARKETING: 'Velmora Marketing',
  PROJECT: 'Velmora Project',
  TASK: 'Velmora Task',
};
export const titleOf = ({ app_type }: Settings): string => titles[app_type] ?? '';
