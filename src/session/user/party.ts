import { PartyRow, SelectedParty } from '../rows';

/** Which column fills each key of the object that pages pass around. */
export const partyColumns: Record<keyof SelectedParty, keyof PartyRow> = {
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
};

/** An object with one key for each column of a map; a missing column leaves its key without a value. */
export function mapColumns<Key extends string>(
  columns: Record<Key, keyof PartyRow>,
  row: PartyRow,
): Record<Key, string | null | undefined> {
  const entries = Object.entries(columns) as [Key, keyof PartyRow][];
  return Object.fromEntries(entries.map(([key, column]) => [key, row[column]])) as ReturnType<typeof mapColumns<Key>>;
}

export const selectedParty = (row: PartyRow): SelectedParty => mapColumns(partyColumns, row);
