import { generateHours } from '../../platform/dates';
import { settings } from '../../platform/settings';
import { CompanyRow, ItemRow, LoginRow, PartyRow } from '../rows';

/** State that comes from the login responses: the user, the company and what the company has switched on. */
export class LoginState {
  // Endpoints and fixed tables
  main_varUrl = settings.main_varUrl;
  varUrl = settings.main_varUrl;
  image_server = settings.image_server;
  callUrl = settings.callUrl;
  api_key = settings.map_key;
  HoursList = generateHours();

  // Identity and common parameters
  varUsr = '';
  varParam = '';
  varimgpath = '';
  timezone = '';
  app_type = '';
  real_app_type = '';
  varPartyArr: LoginRow = {};
  startdate = '';
  enddate = '';
  partycount = 0;
  allItemsList: ItemRow[] = [];
  allparty = 'Y';

  // Login settings that steer the app
  varCompany = '';
  varCstr = '';
  varCusr = '';
  agent_dealer = '';
  designation = '';
  email = '';
  phone_usr = '';
  securelogin = 'N';
  pkgtyp = '';
  pkgmode = '';
  live_offline = 'LIVE';
  db_typ = '';
  connpwd = '';
  dbnm = '';
  lite_conn = '';
  lite_sync = '';
  lite_usr = '';
  major_nomac = '';

  // Visit and attendance forms
  shwproduct = '';
  shwfollowdt = '';
  shwfollowaction = '';
  shwcalltype = '';
  shwtransport = 'N';
  shwmeter = '';
  shwpymt = '';
  shwamt = '';
  shwChkinout = '';
  phoneyn = 'N';
  appmode_yn = '';
  allowed_withoutgps = '';
  allowed_gpssave = 'N';
  camera_allowed = '';
  gallery_hide = 'N';
  camera_cloud_yn = 'N';
  base_location = '';
  default_folldt = '';
  lead_bell = '';
  maptravelmode = '';
  distance_yn = 'N';
  distance_api = 'Y';
  comp_travel_rate_km: string | number = 0;
  user_travel_rate_km: string | number = 0;

  // Parties, complaints, notices
  fix_party = '';
  viewallparty = 'N';
  complaint_allowed = 'N';
  comdetail_allowed = 'N';
  complaint_hide = 'N';
  cust_complaint_show = 'N';
  complaint_det_other = 'N';
  close_rights = 'Y';
  chatallowed = 'Y';
  otpyn?: string;
  otpmobileno?: string;
  smsusr?: string;
  smspwd?: string;
  smsapi?: string;
  sms_value = '';
  tele_compname = '';
  shortcompnm = '';
  soplink = '';
  compliance_yn = 'N';
  defusr?: string;
  allowedsop = 'N';
  nomachine = 'N';
  transport_attendance_checkin = 'N';
  transport_attendance_checkin_disable = 'N';
  transport_attendance_checkin_visible = 'N';

  // Sales, billing, printing
  sale_order = '';
  sale_order_type = '';
  sale_mode = '';
  sale_order_img_yn = 'N';
  app_form = 'RETAILPOS';
  expense_colyn = 'N';
  substorechk = '';
  substore_admin = '';
  thermal_print = '';
  app_head = '';
  rate_editable = '';
  dis_invpay = '';
  notrestisurcpt = '';
  base_print = '';
  print_hsn = '';
  print_service = '';
  print_allowed = '';
  print_kot_offcopy = '';
  print_pos_service = '';
  print_rest_off_copy = '';
  printto = '';
  newstock = '';
  print_with_oci = '';
  cashcardyn = '';
  mod_rate = '';
  dx_cshcred = '';
  cur_symbol = '';
  img_cnt: string | number = 0;
  img_path = '';
  img_folder = '';
  flat_filepath = '';

  // Company
  varComp = '';
  varSdate = '';
  varHomeState = '';
  varCompGsTin = '';
  varCompAdd1 = '';
  varCompAdd2 = '';
  varCompAdd3 = '';
  varCompYr = '';

  // Dealer
  varParty = '';
  varAdd1 = '';
  varBgrp = '';
  agent?: string;

  // The login responses fill these, but nothing reads them yet
  varcompInfo: CompanyRow[] = [];
  party_list: PartyRow[] = [];
  printer = '';
  party?: string;
  varGsTin = '';
  varAdd2 = '';
  varAdd3 = '';
  varTerms = '';
  varMinOrdDt = '';
  shortusernm = '';
  fromgallery = '';
  distance_map = 'Y';
  visit_tmg = '';
  latlngyn = '';
  image_once = '';
  closeverify = 'N';
  predef_ord = 'N';
  book_order = '';
  create_cust = '';
  show_exp = '';
  purcounter = '';
  dysalw = '';
  billseq = '';
  billtype = '';
  allowpay = '';
  salecounter = '';
  pymt_list = 'Y';
  bl_kot = '';
  bl_bill = '';
  reduce_as = '';
  print_gst = '';
  tax_inclusive = '';
  sep_bill = '';
  guest_order = '';
  waiter_order = '';
  comp_key = '';
  upload_img = '';
  varEdate = '';
  varEmail = '';
  varCompWebsite = '';
  varCompLogo = '';
  varCompMobile = '';
  varCompPhone = '';
}
