import { CompanyRow, LoginRow } from '../rows';
import type { UserState } from './state';

type Field = keyof UserState;
type Names = Record<string, Field>;

/** Keys of the login response that are copied to the field of the same name. */
const sameName = `
  image_once latlngyn pkgmode visit_tmg show_exp create_cust book_order phoneyn appmode_yn camera_cloud_yn
  gallery_hide default_folldt lead_bell distance_api distance_map comp_travel_rate_km user_travel_rate_km
  complaint_hide cust_complaint_show complaint_det_other closeverify sms_value tele_compname shortcompnm compliance_yn
  printer sale_order_type sale_order_img_yn expense_colyn salecounter pymt_list print_hsn print_service print_gst
  print_allowed print_kot_offcopy print_pos_service print_rest_off_copy printto tax_inclusive sep_bill newstock
  guest_order waiter_order print_with_oci cashcardyn mod_rate cur_symbol comp_key img_cnt img_path img_folder
  timezone securelogin db_typ connpwd dbnm
  allowed_withoutgps substorechk purcounter substore_admin dysalw fromgallery billtype defusr otpyn otpmobileno
  agent_dealer allowpay designation email allowed_gpssave fix_party camera_allowed base_location shortusernm soplink
  live_offline predef_ord viewallparty upload_img sale_order app_form thermal_print bl_kot bl_bill app_head
  rate_editable dis_invpay notrestisurcpt reduce_as base_print distance_yn major_nomac close_rights
`
  .trim()
  .split(/\s+/) as Field[];

const renamed: Names = {
  company: 'varCompany',
  phone: 'phone_usr',
  pkgtype: 'pkgtyp',
  connstr: 'varCstr',
  connusr: 'varCusr',
  liteconn: 'lite_conn',
  litesync: 'lite_sync',
  liteusr: 'lite_usr',
  product: 'shwproduct',
  followdt: 'shwfollowdt',
  action: 'shwfollowaction',
  calltypeyn: 'shwcalltype',
  allow_transport: 'shwtransport',
  allow_meter: 'shwmeter',
  payment: 'shwpymt',
  amt: 'shwamt',
  checkinout: 'shwChkinout',
  map_travelmode: 'maptravelmode',
  chatyn: 'chatallowed',
  SALE_MODE: 'sale_mode',
  prefix: 'billseq',
  cshcred: 'dx_cshcred',
  filepath: 'flat_filepath',
};

/** Keys that are copied in some editions only. In the others, their fields keep their values. */
const byEdition: [editions: string[], keys: Field[]][] = [
  [
    ['COMPLAINT', 'PROJECT', 'MARKETING'],
    ['smsusr', 'smspwd', 'smsapi'],
  ],
  [['COMPLAINT', 'PROJECT'], ['comdetail_allowed']],
  [['COMPLAINT', 'PROJECT', 'TASK'], ['complaint_allowed']],
];

const company: Names = {
  NAME: 'varComp',
  SDATE: 'varSdate',
  EDATE: 'varEdate',
  HOMESTATE: 'varHomeState',
  EMAIL: 'varEmail',
  GSTIN: 'varCompGsTin',
  ADD1: 'varCompAdd1',
  ADD2: 'varCompAdd2',
  ADD3: 'varCompAdd3',
  GOODSNM: 'varCompWebsite',
  SPRINTER: 'varCompLogo',
  MOBNO: 'varCompMobile',
  RANGE: 'varCompPhone',
  YR: 'varCompYr',
};

function copy(row: object, names: Names, state: UserState): void {
  for (const [key, field] of Object.entries(names)) Object.assign(state, { [field]: (row as LoginRow)[key] });
}

/** Copies the login response to the state. If the server didn't send a key, its field becomes undefined. */
export function copyLogin(row: LoginRow, state: UserState): void {
  copy(row, { ...Object.fromEntries(sameName.map(name => [name, name])), ...renamed }, state);
  for (const [editions, keys] of byEdition) {
    if (editions.includes(row.app_type ?? '')) copy(row, Object.fromEntries(keys.map(key => [key, key])), state);
  }
}

export const copyCompany = (row: CompanyRow, state: UserState): void => copy(row, company, state);
