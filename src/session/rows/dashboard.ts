import { Columns, StatusReply } from './common';
import { UserListRow } from './login';

/** A company whose accounts the current user may manage, with the connection data for these requests. */
export type CompanyConnectionRow = Record<'USR' | 'CONNSTR' | 'CONNUSR', string>;

/** A user account as the server sends it to an administrator. */
export type UserAccountRow = Columns<
  | 'USR'
  | 'PWD'
  | 'COMPANY'
  | 'ACTIVEDT'
  | 'EXPIRYDT'
  | 'AGENT_DEALER'
  | 'ACTIVEYN'
  | 'ALLOWED_WITHOUTGPS'
  | 'PHONE'
  | 'VIEWALLPARTY'
  | 'DISTANCE_YN'
  | 'ALLOWED_GPSSAVE'
>;

/** A user account as the form sends it. */
export interface UserAccountData {
  company: string;
  usr: string;
  pwd: string;
  activedt: string;
  expdt: string;
  agent_dealer: string;
  alwgps: 'Y' | 'N';
  activeyn: 'Y' | 'N';
  entusr: string;
  phone: string;
  allparty: 'Y' | 'N';
  gpsallowed: 'Y' | 'N';
  distance_yn: string;
}

/** A user with the settings that the company's administrator manages: sub-admin or not, and addresses for notices. */
export type MarkedUserRow = Omit<UserListRow, 'PHONE' | 'TELE_ID' | 'CHK'> & {
  MARKSUBADMINTF?: boolean;
  /** The server's text, or a number once the user has edited it. So is `TELE_ID`. */
  PHONE?: string | number | null;
  TELE_ID?: string | number | null;
};

/** A sub-admin. `PRODISC` holds the names of the team, separated by commas. */
export interface MappingRow {
  NAME: string;
  PRODISC?: string | null;
  USERS_NEW?: MappedUser[];
}

export interface MappedUser {
  USER: string;
  MARKUSERTF: boolean;
  MARKUSERYN: 'Y' | 'N';
}

export type MappingReply = StatusReply & { MAPPED_USER?: MappingRow[] | 0 };

/** Whether the user leads a team, and its members as a list: 'AMIT','SUNIL'. */
export type SubadminReply = StatusReply & { USERS?: string };

/** A team leader (`SUB`), and for each colleague whether the leader gets messages about that colleague's work. */
export interface TelegramGroup {
  SUB: string;
  AGENT_DEALER: string;
  USER_S: { USR: string; STATUSTF: boolean }[];
  expandable?: boolean;
}

/** A help video for one edition (`NAME`), with its description (`PRODISC`) and address (`PRODCONS`). */
export type HelpVideoRow = Columns<'NAME' | 'PRODISC' | 'PRODCONS'>;

export interface MessageGroup {
  GRP: string;
  HEADING: string;
  /** "Y" if messages go to the chat group of each party (`MKTMGR`) instead of its phone. */
  BHEAD?: string;
}

export interface OtpReply extends StatusReply {
  OTP?: string | number;
}
