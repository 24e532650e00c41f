import { AppStorage } from './storage';
import { masters } from './offline/masters';
import { UserService } from './user/user.service';

const masterKeys = [
  'GENTBL_ONLINE',
  'SUBADMININFO',
  'Task_calltype',
  'Task_Telegrams',
  'Task_Emails',
  'userList',
  ...masters.map(({ key }) => key),
];

/** Drops a company's lists, so that the next one never works with them. */
export async function forgetMasters(user: UserService, storage: AppStorage): Promise<void> {
  user.allPartyList = [];
  user.partycount = 0;
  user.gentbl_online_data = [];
  user.stationlist = [];
  user.stationlist1 = [];
  await Promise.all(masterKeys.map(key => storage.remove(key)));
}
