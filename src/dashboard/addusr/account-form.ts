import { getdtonly, getFormatDt } from '../../platform/dates';
import { base64 } from '../../platform/form';
import { UserAccountData, UserAccountRow } from '../../session/rows/dashboard';
import { Refusal } from '../../shared/form/refuse';

export interface AccountForm {
  usr: string;
  pwd: string;
  activedt: string;
  expdt: string;
  agentdlr: string;
  activeyn: boolean;
  alwgps: boolean;
  allparty: boolean;
  gpsallowed: boolean;
  phone: string;
  distance_val: string;
}

export const emptyAccount = (): AccountForm => ({
  usr: '',
  pwd: '',
  activedt: '',
  expdt: '',
  agentdlr: 'AGENT',
  phone: '',
  distance_val: 'N',
  activeyn: false,
  alwgps: false,
  allparty: false,
  gpsallowed: false,
});

const shownDate = (date?: string | null): string => (date ? getdtonly(date) : '');

export const accountOf = (row: UserAccountRow): AccountForm => ({
  usr: row.USR ?? '',
  pwd: base64(row.PWD ?? ''),
  activedt: shownDate(row.ACTIVEDT),
  expdt: shownDate(row.EXPIRYDT),
  agentdlr: row.AGENT_DEALER ?? '',
  activeyn: row.ACTIVEYN === 'Y',
  alwgps: row.ALLOWED_WITHOUTGPS === 'Y',
  allparty: row.VIEWALLPARTY === 'Y',
  gpsallowed: row.ALLOWED_GPSSAVE === 'Y',
  phone: row.PHONE ?? '',
  distance_val: row.DISTANCE_YN ?? 'N',
});

/** The reason why the account can't be saved yet, if there is one. */
export function accountRefusal(company: string, account: AccountForm): Refusal | undefined {
  const needed: [unknown, Refusal][] = [
    [company, ['company', 'Select Company']],
    [account.usr.trim(), ['usr', 'Enter Username']],
    [account.pwd, ['pwd', 'Enter Password']],
    // Phone keyboards add a blank after a suggested word, which nobody would type at the login.
    [account.pwd === account.pwd.trim(), ['pwd', 'A password can not begin or end with a space.']],
    [account.activedt, ['activedt', 'Enter active date of user account']],
    [account.expdt, ['expdt', 'Enter deactivative date of user account']],
    [!account.phone || account.phone.length === 10, ['phone', 'Contact No. should be 10 digits.']],
  ];
  return needed.find(([given]) => !given)?.[1];
}

const flag = (ticked: boolean): 'Y' | 'N' => (ticked ? 'Y' : 'N');

export const accountData = (company: string, entusr: string, account: AccountForm): UserAccountData => ({
  company,
  usr: account.usr.trim(),
  pwd: account.pwd,
  activedt: getFormatDt(account.activedt),
  expdt: getFormatDt(account.expdt),
  agent_dealer: account.agentdlr,
  alwgps: flag(account.alwgps),
  activeyn: flag(account.activeyn),
  entusr,
  phone: account.phone,
  allparty: flag(account.allparty),
  gpsallowed: flag(account.gpsallowed),
  distance_yn: account.distance_val,
});
