import { Columns, StatusReply } from './common';
import { UserListRow } from './login';

/** A company whose accounts the caller may keep, with the connection that opens them. */
export type CompanyConnectionRow = Record<'USR' | 'CONNSTR' | 'CONNUSR', string>;

/** An account as its administrator sees it. */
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

/** An account as it is written. */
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

/** A user with the marks and notice addresses that the company's administrator keeps. */
export type MarkedUserRow = Omit<UserListRow, 'PHONE' | 'TELE_ID' | 'CHK'> & {
  MARKSUBADMINTF?: boolean;
  /** Numbers once they were typed into. */
  PHONE?: string | number | null;
  TELE_ID?: string | number | null;
};

/** A sub-admin with his users, joined by commas. */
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

/** Whether the user leads others, and whom: 'AMIT','SUNIL'. */
export type SubadminReply = StatusReply & { USERS?: string };

/** Who hears of whose work by messenger. */
export interface TelegramGroup {
  SUB: string;
  AGENT_DEALER: string;
  USER_S: { USR: string; STATUSTF: boolean }[];
  expandable?: boolean;
}

/** A film for one edition: its description and its address. */
export type HelpVideoRow = Columns<'NAME' | 'PRODISC' | 'PRODCONS'>;

export interface MessageGroup {
  GRP: string;
  HEADING: string;
  /** "Y" where its parties are addressed by their group id. */
  BHEAD?: string;
}

export interface OtpReply extends StatusReply {
  OTP?: string | number;
}
