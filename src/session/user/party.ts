import { PartyRow, SelectedParty } from '../rows';

type ColumnMap = Record<string, keyof PartyRow>;

const upToPhone = {
  party: 'PARTY',
  name: 'PARTY',
  code: 'CODEC',
  add: 'ADD1',
  station: 'STATION',
  state: 'STATE',
  terms: 'TERMS',
  list: 'ADD2',
  less: 'ADD3',
  for4: 'ADD4',
  type: 'TERRITORY',
  previous_brand: 'STATETIN',
  financial_status: 'PANPAYEE',
  email: 'EMAIL',
  contact: 'PERSON',
  remark: 'REMARK',
  phone: 'PHONE',
} as const satisfies ColumnMap;

const fromEnquiry = {
  enqry: 'TRDGROUP',
  agentname: 'AGENT',
  dob: 'DOB',
  codei: 'CODE',
  add3: 'ADD3',
  serv: 'DEPRINAME',
  typ: 'SBTYPE',
  samt: 'SAMT',
  sdt: 'VRNDT',
  edt: 'TRNDT',
  adt: 'DOJ',
  rc: 'RC',
  rs: 'RS',
  us: 'US',
  indbl: 'CTG',
  billno: 'CITYNO',
  seq: 'BODY',
  surchg: 'SURCHG',
  uc: 'UC',
  payment_mode: 'ZONE',
  chqno: 'FGLNO',
  chqdt: 'FGLDT',
  memberno: 'CODEC',
  amtcal: 'TXNO',
  unqcode: 'CODE',
  hsncode: 'HSNTRSNO',
  payment1: 'INCAMT',
  payment2: 'HUNDAYS',
  balamt: 'BLAMT',
  billdt: 'DEALDT',
  latitude: 'LATITUDE',
  longitude: 'LONGITUDE',
  allowed_mtr: 'ALLOWED_MTR',
  complaint_no: 'COMPLAINT_NO',
  complaint_blno: 'COMPLAINT_BLNO',
  allocate_to: 'ALLOCATE_TO',
  currentcall_type: 'CURRENTCALL_TYPE',
  pgrp: 'PGRP',
  remarks: 'REMARKS',
} as const satisfies ColumnMap;

/** The column for each key of the party object that pages pass around. */
const partyColumns: Record<keyof SelectedParty, keyof PartyRow> = { ...upToPhone, ...fromEnquiry };

/** The answers to the company's own complaint questions; only some users work with them. */
const complaintDetails = {
  ctype: 'CTYPE',
  cstatus: 'CSTATUS',
  cinvoice_avail: 'CINVOICE_AVAIL',
  cprod_sno: 'CPROD_SNO',
  cpurchase_from: 'CPURCHASE_FROM',
  cservice_date: 'CSERVICE_DATE',
  cdescp: 'CDESCP',
  cproblem: 'CPROBLEM',
  cdesc2: 'CDESC2',
  cvisit_sno: 'CVISIT_SNO',
  cvisit_callno: 'CVISIT_CALLNO',
} as const satisfies ColumnMap;

const moreComplaintDetails = {
  cdesc3: 'CDESC3',
  cdesc4: 'CDESC4',
  cdesc5: 'CDESC5',
  cdesc6: 'CDESC6',
  cdesc7: 'CDESC7',
  cdesc8: 'CDESC8',
  cdesc9: 'CDESC9',
  cdescp2: 'CDESCP2',
  cdescp3: 'CDESCP3',
  cdescp4: 'CDESCP4',
  cdescp5: 'CDESCP5',
  cdescp6: 'CDESCP6',
  cdescp7: 'CDESCP7',
} as const satisfies ColumnMap;

/** The columns that the party picker returns. `setparty` keeps fewer. */
export const pickedColumns = {
  ...upToPhone,
  mobile: 'MOBILE',
  ...fromEnquiry,
  ...complaintDetails,
  newcode: 'NEWCODE',
  rangeadd: 'RANGEADD',
  pincode: 'PINCODE',
  gstin: 'GSTIN',
  groupid: 'MKTMGR',
  designation: 'DEPOALTNM',
  phone2: 'PAR2',
  phone3: 'PAR3',
  phone4: 'PAR4',
  person2: 'CODE2',
  person3: 'CODE3',
  person4: 'CODE4',
  desg2: 'BGRP2',
  desg3: 'BGRP3',
  desg4: 'BGRP4',
  contact_info: 'CONTACT',
  followup_user: 'FOLLOWUP_USER',
  target_dt: 'TARGET_DT',
  workflg: 'WORKFLG',
  tinno: 'TINNO',
  otp: 'OTP',
  cust_complaint_no: 'CUST_COMPLAINT_NO',
  followaction: 'FOLLOWACTION',
  ...moreComplaintDetails,
  dealer_nm: 'DEALER_NM',
  distributor_nm: 'DISTRIBUTOR_NM',
  architect_nm: 'ARCHITECT_NM',
  superstockist_nm: 'SUPERSTOCKIST_NM',
  superdealer_nm: 'STARDELAER_NM',
  partytype: 'PARTYTYPE',
  remark_new: 'REMARK_NEW',
  zone: 'ZONE',
  area: 'AREA',
  usr: 'USR',
} as const satisfies ColumnMap;

/** The result of the party picker. */
export type PickedParty = Record<keyof typeof pickedColumns, string | null | undefined> & { existing: 'ALL' };

/** Returns an object with the keys of `columns`. If the row lacks a column, its key is undefined. */
function mapColumns<Key extends string>(
  columns: Record<Key, keyof PartyRow>,
  row: PartyRow,
): Record<Key, string | null | undefined> {
  const entries = Object.entries(columns) as [Key, keyof PartyRow][];
  return Object.fromEntries(entries.map(([key, column]) => [key, row[column]])) as ReturnType<typeof mapColumns<Key>>;
}

export const selectedParty = (row: PartyRow): SelectedParty => mapColumns(partyColumns, row);

export function pickedParty(row: PartyRow, withComplaintDetails: boolean): PickedParty {
  const party = mapColumns(pickedColumns, { OTP: '', USR: '', ...row });
  const hidden = withComplaintDetails ? {} : { ...complaintDetails, ...moreComplaintDetails };
  for (const key of Object.keys(hidden)) party[key as keyof typeof party] = undefined;
  return { ...party, existing: 'ALL' };
}
