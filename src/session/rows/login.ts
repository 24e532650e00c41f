import { Columns, ErrocrRow } from './common';

export type CompanyRow = Columns<
  | 'NAME'
  | 'SDATE'
  | 'EDATE'
  | 'HOMESTATE'
  | 'EMAIL'
  | 'GSTIN'
  | 'ADD1'
  | 'ADD2'
  | 'ADD3'
  | 'GOODSNM'
  | 'SPRINTER'
  | 'MOBNO'
  | 'RANGE'
  | 'YR'
>;

export type DealerUserRow = Columns<'PARTY' | 'GSTIN' | 'ADD1' | 'ADD2' | 'ADD3' | 'BGRP' | 'AGENT' | 'TERMS'>;

export interface UserImageRow {
  USR: string;
  IMGPATH: string;
}

/** A row of the company's user list. Pickers add `CHK`, the user's tick. */
export type UserListRow = Columns<
  'USR' | 'NAME' | 'PHONE' | 'ACTIVEYN' | 'AGENT_DEALER' | 'MARKSUBADMIN' | 'EXPTYP' | 'TELE_ID' | 'PRODCONS' | 'OTHREG'
> & { CHK?: boolean };

/** The first row of the login response. `login-answers.ts` lists the keys that the app copies to the user's state. */
export interface LoginRow extends ErrocrRow {
  [key: string]: string | number | null | undefined;
  app_type?: string;
  newencr?: string;
  newlogin?: string;
  securelogin?: string;
  timezone?: string;
  agent_dealer?: string;
  connstr?: string;
  connusr?: string;
  barcodefldnm?: string;
}

export interface RememberedLogin {
  usr: string;
  pwd: string;
  pwdnew: string;
  clicktype: 'AUTO';
}
