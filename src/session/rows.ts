/** The service's rows and records, as its scripts send them. A script sends only the columns that its list needs. */

type Columns<Name extends string> = { [name in Name]?: string | null };

/** A row whose columns only some deployments know. */
export type AnyRow = Record<string, unknown>;

export type PartyRow = Columns<
  | 'PARTY'
  | 'CODEC'
  | 'CODE'
  | 'NEWCODE'
  | 'PARTYTYPE'
  | 'SBTYPE'
  | 'TERRITORY'
  | 'AGENT'
  | 'USR'
  | 'BGRP'
  | 'PGRP'
  | 'MKTMGR'
  | 'CTG'
  | 'ZONE'
  | 'AREA'
  | 'ADD1'
  | 'ADD2'
  | 'ADD3'
  | 'ADD4'
  | 'STATION'
  | 'STATE'
  | 'PINCODE'
  | 'RANGEADD'
  | 'EMAIL'
  | 'PHONE'
  | 'MOBILE'
  | 'PERSON'
  | 'DEPOALTNM'
  | 'PAR2'
  | 'PAR3'
  | 'PAR4'
  | 'CODE2'
  | 'CODE3'
  | 'CODE4'
  | 'BGRP2'
  | 'BGRP3'
  | 'BGRP4'
  | 'CONTACT'
  | 'DOB'
  | 'STATETIN'
  | 'PANPAYEE'
  | 'GSTIN'
  | 'TINNO'
  | 'HSNTRSNO'
  | 'LATITUDE'
  | 'LONGITUDE'
  | 'ALLOWED_MTR'
  | 'TERMS'
  | 'TRDGROUP'
  | 'DEPRINAME'
  | 'SAMT'
  | 'VRNDT'
  | 'TRNDT'
  | 'DOJ'
  | 'RC'
  | 'RS'
  | 'US'
  | 'UC'
  | 'SURCHG'
  | 'CITYNO'
  | 'BODY'
  | 'FGLNO'
  | 'FGLDT'
  | 'TXNO'
  | 'INCAMT'
  | 'HUNDAYS'
  | 'BLAMT'
  | 'DEALDT'
  | 'ENTDT'
  | 'REMARK'
  | 'REMARKS'
  | 'REMARK_NEW'
  | 'COMPLAINT_NO'
  | 'COMPLAINT_BLNO'
  | 'CUST_COMPLAINT_NO'
  | 'ALLOCATE_TO'
  | 'CURRENTCALL_TYPE'
  | 'FOLLOWUP_USER'
  | 'TARGET_DT'
  | 'WORKFLG'
  | 'FOLLOWACTION'
  | 'OTP'
  | 'CTYPE'
  | 'CSTATUS'
  | 'CINVOICE_AVAIL'
  | 'CPROD_SNO'
  | 'CPURCHASE_FROM'
  | 'CSERVICE_DATE'
  | 'CDESCP'
  | 'CPROBLEM'
  | 'CDESC2'
  | 'CDESC3'
  | 'CDESC4'
  | 'CDESC5'
  | 'CDESC6'
  | 'CDESC7'
  | 'CDESC8'
  | 'CDESC9'
  | 'CDESCP2'
  | 'CDESCP3'
  | 'CDESCP4'
  | 'CDESCP5'
  | 'CDESCP6'
  | 'CDESCP7'
  | 'CVISIT_SNO'
  | 'CVISIT_CALLNO'
  | 'DEALER_NM'
  | 'DISTRIBUTOR_NM'
  | 'ARCHITECT_NM'
  | 'SUPERSTOCKIST_NM'
  | 'STARDELAER_NM'
>;

/** One record of the visit table: a visit, a task, a follow-up or a complaint entry. */
export type VisitRow = Columns<
  | 'SNO'
  | 'MIN_SNO'
  | 'DT'
  | 'DTTM'
  | 'DD'
  | 'DAY'
  | 'USR'
  | 'PARTY'
  | 'PHONE'
  | 'VISIT_PHONE'
  | 'STATION'
  | 'REMARKS'
  | 'EXTREM2'
  | 'PRODUCT'
  | 'PAYMENT'
  | 'AMT'
  | 'INTIME'
  | 'OUTTIME'
  | 'IMGTYP'
  | 'FOLLOWACTION'
  | 'FOLLOWUPACTION'
  | 'FOLLOWDT'
  | 'FOLLOWUPDT'
  | 'FOLLOW_TM'
  | 'TARGET_DT'
  | 'CURRENTCALL_TYPE'
  | 'COMPLAINT_NO'
  | 'COMPLAINT_BLNO'
  | 'CUST_COMPLAINT_NO'
  | 'ALLOCATE_TO'
  | 'FOLLOWUP_USER'
  | 'FUSER'
  | 'CLOSE_USR'
  | 'CLOSE_DT'
  | 'CLOSECOLOR'
  | 'OTP'
  | 'FEEDBACK'
  | 'RATING'
  | 'REMARK_NEW'
  | 'CHAT_COUNT'
  | 'CHAT_CNT'
  | 'UNREAD'
  | 'MAX_DT'
  | 'MAX_CHAT_DT'
  | 'MOVED_DAYS'
  | 'INACTIVE_DAYS'
  | 'T_PENDING_DAYS'
  | 'T_OVER_DAYS'
  | 'F_PENDING_DAYS'
  | 'F_OVER_DAYS'
  | 'SHOWDT1'
  | 'SHOWDT2'
  | 'SHOWTM'
  | 'SHOW_TARGETDT'
  | 'SHOW_FOLLOWUPDT'
  | 'CDAYS'
  | 'ACTED_FOLLOWUP'
  | 'WRONG_ENTRY'
  | 'BILLCLOSE_TYPE'
  | 'PARTS_USED'
  | 'AMT_PROPOSED'
  | 'AMT_APPROVED'
  | 'BILLAPPROVED_REM'
  | 'BILLPROPOSED_REM'
  | 'CLOSE_REM_VAL'
  | 'CLOSE_PRODUCT'
  | 'LATITUDE'
  | 'LONGITUDE'
  | 'CHECKINLAT'
  | 'CHECKINLONG'
  | 'CHECKOUTLAT'
  | 'CHECKOUTLONG'
  | 'CHECKOUTRMK'
  | 'CHECKOUTDT'
  | 'FULLDT'
  | 'DIST_MTR'
  | 'IMG'
  | 'IMG_PATH1'
  | 'ENTDT'
  | 'TIME'
  | 'CALLTYPE'
  | 'USR_REMARKS'
  | 'FLAT_IMG_EXISTS'
  | 'TMS'
  | 'MANUAL_DISTANCE'
  | 'MANUAL_TOTAL_KM'
  | 'SNO_LOCAL'
> & {
  NEWCHATDET?: AnyRow[];
  COMP_DETAIL?: AnyRow[];
  COM_DETAIL?: AnyRow[];
  DETAIL?: VisitRow[];
};

/** A dated note on a task for one or more of its users. PERIOD holds the task's number. */
export type ReminderRow = Columns<'SNO' | 'DT' | 'TM' | 'REMARKS' | 'BYUSR' | 'TOUSR' | 'PERIOD' | 'TASKREM'>;

/** A row of the company's settings table, looked up by its type. */
export type GentblRow = Columns<
  | 'TYPE'
  | 'NAME'
  | 'PRODISC'
  | 'PRODCONS'
  | 'YREGISTER'
  | 'PERCENT'
  | 'COPYREG'
  | 'OTHREG'
  | 'PREREG'
  | 'YRNREG'
  | 'BLNO'
  | 'EXPTYP'
  | 'ERROR'
  | 'LABEL'
>;

export interface GentblGroup {
  TYPE: string;
  NAME?: string;
  COUNT?: string | number;
  DATA: GentblRow[];
}

export type ParameterListReply = Record<string, GentblRow[]>[];

export type VisitListsReply = Partial<
  Record<'FOLLOWUP' | 'CURRENT_CALL_TYPE' | 'PRODUCT' | 'PAYMENT' | 'TRAVEL_RATE', GentblRow[]>
>;

export type ItemRow = Columns<
  | 'CODE'
  | 'NAME'
  | 'ALTCODE'
  | 'SAVICTG'
  | 'CCODE'
  | 'MRP'
  | 'RATE'
  | 'RATE1'
  | 'RATE2'
  | 'RATE3'
  | 'CP'
  | 'MP'
  | 'UNIT'
  | 'REMARK'
  | 'CESS'
  | 'CGST'
  | 'SGST'
  | 'IGST'
  | 'VATPERCENT'
  | 'VATCREDIT'
  | 'CTG'
  | 'GRP'
  | 'HSNTRSNO'
  | 'RATELIST'
  | 'WOUTREQ'
  | 'LOT_BASED'
  | 'SETQNTY'
  | 'SEQCODE'
  | 'HRDHEAD'
  | 'CRATE'
  | 'CALSTOCK'
  | 'PGSHIFT'
  | 'FDESC'
  | 'CURSTK'
  | 'CURSL'
  | 'CGHSDESCP'
  | 'NAR'
  | 'TYPE1'
  | 'IMGPATH'
>;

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

/** A row of the company's user list; pickers add the tick. */
export type UserListRow = Columns<
  'USR' | 'NAME' | 'PHONE' | 'AGENT_DEALER' | 'MARKSUBADMIN' | 'EXPTYP' | 'TELE_ID' | 'PRODCONS' | 'OTHREG'
> & { CHK?: boolean };

/** The login answer's first row. The keys that the app copies stand in `login-answers.ts`. */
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

/** The first row of an answer that is either an error or data. */
export interface ErrocrRow {
  errocr?: string;
  message?: string;
}

export interface StatusReply {
  STATUS?: string;
  MESSAGE?: string;
}

export interface SaveReply {
  status?: string;
  message?: string;
}

export interface VersionReply extends ErrocrRow {
  showverno?: string;
  link?: string;
}

/** A party of a beat: a round of parties that a user visits on one weekday. */
export type BeatRow = Columns<
  | 'SNO'
  | 'BEATNM'
  | 'PARTYNM'
  | 'ENTDAY'
  | 'USERNM'
  | 'ORDER_BY'
  | 'VISIT_DAY'
  | 'LAST_VISIT_DT'
  | 'LAST_ORDER_DT'
  | 'VISIT_DT'
  | 'ORDER_DT'
> & { VISIT_CNT?: number | string | null; PM_CNT?: number | string | null };

export interface StationRow {
  STATE: string;
  STATION: string;
}

/** The lower-case party object that pages pass around; its key names are fixed, though some don't tell their column. */
export type SelectedParty = Columns<
  | 'party'
  | 'name'
  | 'code'
  | 'add'
  | 'station'
  | 'state'
  | 'terms'
  | 'list'
  | 'less'
  | 'for4'
  | 'type'
  | 'previous_brand'
  | 'financial_status'
  | 'email'
  | 'contact'
  | 'remark'
  | 'phone'
  | 'enqry'
  | 'agentname'
  | 'dob'
  | 'codei'
  | 'add3'
  | 'serv'
  | 'typ'
  | 'samt'
  | 'sdt'
  | 'edt'
  | 'adt'
  | 'rc'
  | 'rs'
  | 'us'
  | 'indbl'
  | 'billno'
  | 'seq'
  | 'surchg'
  | 'uc'
  | 'payment_mode'
  | 'chqno'
  | 'chqdt'
  | 'memberno'
  | 'amtcal'
  | 'unqcode'
  | 'hsncode'
  | 'payment1'
  | 'payment2'
  | 'balamt'
  | 'billdt'
  | 'latitude'
  | 'longitude'
  | 'allowed_mtr'
  | 'complaint_no'
  | 'complaint_blno'
  | 'allocate_to'
  | 'currentcall_type'
  | 'pgrp'
  | 'remarks'
>;

/** `selected_party` has four shapes, by who wrote it last; readers tell them apart by `data` and by `PARTY`. */
export type SelectedPartyState =
  { data: SelectedParty } | { data: SelectedParty }[] | VisitRow[] | SelectedParty | undefined;
