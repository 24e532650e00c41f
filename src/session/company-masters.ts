import { masters } from './offline/masters';
import { UserService } from './user/user.service';

const masterKeys = [
  'GENTBL_ONLINE',
  'SUBADMININFO',
  'Task_calltype',
  'Task_Telegrams',
  'Task_Emails',
  'userList',
  'CHECKINVISIBLEONOFF',
  'productinfo',
  'userImages',
  ...masters.map(({ key }) => key),
];

/** Storage entries without a value, which remove all lists of a company when another user or company takes over. */
export const noMasters: Record<string, undefined> = Object.fromEntries(masterKeys.map(key => [key, undefined]));

/** Empties the lists in memory, too, so that the next user doesn't see another company's data. */
export function forgetMasters(user: UserService): void {
  user.allPartyList = [];
  user.partycount = 0;
  user.gentbl_online_data = [];
  user.hasSettings = false;
  user.stationlist = [];
  user.stationlist1 = [];
  user.SUBADMINYN = '';
  user.SUBUSERS = '';
}
