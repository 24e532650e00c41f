import { GentblRow } from '../../session/rows';

type Flag = string | null | undefined;

/** The default rules: which fields of a party are required and which are shown. Only the flag "Y" shows a field. */
const start = {
  required_partyphno: 'Y' as Flag,
  required_partyperson: 'N' as Flag,
  required_partyadd1: 'N' as Flag,
  required_type: 'N' as Flag,
  validphone: 'N' as Flag,
  stationlabel: 'Station',
  allowed_partyphno: undefined as Flag,
  /** Whether a password is needed to tag a party as attendance base, and that password. */
  pwdattend: 'N' as Flag,
  password_attend: '' as Flag,
  showpersongrid: 'N' as Flag,
  showmachinetable: 'N' as Flag,
  showaddress: 'Y' as Flag,
  showemail: 'Y' as Flag,
  showaadhar: 'Y' as Flag,
  showpanno: 'Y' as Flag,
  showdistrict: 'Y' as Flag,
  showpincode: 'Y' as Flag,
  showlocation: 'Y' as Flag,
  showallowed_mtr: 'Y' as Flag,
  showremark: 'Y' as Flag,
  showattend: 'Y' as Flag,
  showgstin: 'Y' as Flag,
  showtype: 'Y' as Flag,
  showperson: 'Y' as Flag,
  showphone: 'Y' as Flag,
  showdesignation: 'Y' as Flag,
  showloanno: 'N' as Flag,
  showcifid: 'N' as Flag,
  shwperson2: 'N' as Flag,
  shwperson3: 'N' as Flag,
  shwperson4: 'N' as Flag,
  shwphone2: 'N' as Flag,
  shwphone3: 'N' as Flag,
  shwphone4: 'N' as Flag,
  shwdesg2: 'N' as Flag,
  shwdesg3: 'N' as Flag,
  shwdesg4: 'N' as Flag,
};
export type FormSettings = typeof start;
export const defaultSettings: FormSettings = start;

type Names = Record<string, keyof FormSettings | undefined>;

const rules: Names = {
  'NEW PARTY REQUIRED PHNO': 'required_partyphno',
  'NEW PARTY WITH PHNO': 'allowed_partyphno',
  PERSON: 'required_partyperson',
  ADD1: 'required_partyadd1',
  TYPE: 'required_type',
  'PHONE VALID': 'validphone',
};

const visible: Names = {
  'PERSON GRID': 'showpersongrid',
  MACHINE: 'showmachinetable',
  ADDRESS: 'showaddress',
  EMAIL: 'showemail',
  AADHAR: 'showaadhar',
  PANNO: 'showpanno',
  DISTRICT: 'showdistrict',
  PINCODE: 'showpincode',
  LOCATION: 'showlocation',
  'ALLOWED METER': 'showallowed_mtr',
  REMARK: 'showremark',
  'MARK ATTEND': 'showattend',
  GSTIN: 'showgstin',
  TYPE: 'showtype',
  PERSON: 'showperson',
  PHONE: 'showphone',
  DESIGNATION: 'showdesignation',
  'LOAN NO': 'showloanno',
  'CIF ID': 'showcifid',
  CODE2: 'shwperson2',
  CODE3: 'shwperson3',
  CODE4: 'shwperson4',
  PAR2: 'shwphone2',
  PAR3: 'shwphone3',
  PAR4: 'shwphone4',
  BGRP2: 'shwdesg2',
  BGRP3: 'shwdesg3',
  BGRP4: 'shwdesg4',
};

/** The rows of the company's settings table, by their type. */
export interface SettingRows {
  rules: GentblRow[];
  password: GentblRow[];
  visible: GentblRow[];
}

const flagsOf = (names: Names, rows: GentblRow[]): Partial<FormSettings> =>
  Object.fromEntries(rows.flatMap(({ NAME, PRODISC }) => (names[NAME ?? ''] ? [[names[NAME ?? ''], PRODISC]] : [])));

const passwordOf = (row?: GentblRow): Partial<FormSettings> =>
  row ? { pwdattend: row.PRODISC, password_attend: row.PRODCONS } : {};

export function formSettings(rows: SettingRows): FormSettings {
  const label = rows.rules.findLast(
    ({ NAME, PRODISC }) => NAME === 'PARTY LABEL' && PRODISC?.toUpperCase() === 'STATION',
  );
  return {
    ...start,
    ...flagsOf(rules, rows.rules),
    ...(label && { stationlabel: label.PRODCONS ?? '' }),
    ...passwordOf(rows.password[0]),
    ...flagsOf(visible, rows.visible),
    ...passwordOf(rows.visible.findLast(({ NAME }) => NAME === 'PASSWORD FOR ATTENDANCE')),
  };
}

/** Whether the form has a field for the first person's name or phone. The table of people always has both. */
export const hasPersonField = (settings: FormSettings, own: 'showperson' | 'showphone'): boolean =>
  settings.showpersongrid === 'Y' || (settings.showpersongrid === 'N' && settings[own] === 'Y');
