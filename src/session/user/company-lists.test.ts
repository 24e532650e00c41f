import { firstValueFrom, of } from 'rxjs';
import type { UserListRow } from '../rows';
import { askForList } from './company-lists';
import type { UserReports } from './reports';

it('lists only users with an open account whom messages can reach', async () => {
  const DATA: UserListRow[] = [
    { USR: 'RAVI', EXPTYP: 'T', TELE_ID: '700100', ACTIVEYN: 'Y' },
    { USR: 'MEENA', EXPTYP: 'W', PHONE: '9811' },
    { USR: 'AMIT', EXPTYP: 'T', TELE_ID: '' },
    { USR: 'SUNIL', EXPTYP: 'TW', TELE_ID: '700101', PHONE: '9812', ACTIVEYN: 'N' },
  ];
  const user = { subadmin: () => of({ STATUS: 'success', DATA }) } as unknown as UserReports;
  const rows = await firstValueFrom(askForList.userList(user));
  expect(rows?.map(({ USR }) => USR)).toEqual(['RAVI', 'MEENA']);
});
