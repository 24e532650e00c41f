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

/** A company's stored lists, each without a value: they go as the next company comes. */
export const noMasters: Record<string, undefined> = Object.fromEntries(masterKeys.map(key => [key, undefined]));

/** Drops the lists in memory as well, so that the next company never works with them. */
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
