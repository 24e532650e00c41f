import { Subject } from 'rxjs';
import { generateHours } from '../../platform/dates';
import { settings } from '../../platform/settings';
import {
  AnyRow,
  CompanyRow,
  GentblRow,
  ItemRow,
  LoginRow,
  PartyRow,
  SelectedPartyState,
  UserListRow,
  VisitRow,
} from '../rows';

/**
 * The user's working state: what the login answered, what pages hand to each other, and the status that all of them
 * show. Flags are texts ("Y"/"N" from the server, "YES"/"NO" from the app); a field that the server didn't send holds
 * no value. Logout gives every field its start value again, but for `keptAtLogout`, so nothing here may be a service.
 */
export class UserState {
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
  varcompInfo: CompanyRow[] = [];
  startdate = '';
  enddate = '';
  partycount = 0;
  party_list: PartyRow[] = [];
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
  shortusernm = '';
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
  fromgallery = '';
  gallery_hide = 'N';
  camera_cloud_yn = 'N';
  base_location = '';
  default_folldt = '';
  lead_bell = '';
  maptravelmode = '';
  distance_yn = 'N';
  distance_api = 'Y';
  distance_map = 'Y';
  comp_travel_rate_km: string | number = 0;
  user_travel_rate_km: string | number = 0;
  visit_tmg = '';
  latlngyn = '';
  image_once = '';

  // Parties, complaints, notices
  fix_party = '';
  viewallparty = 'N';
  complaint_allowed = 'N';
  comdetail_allowed = 'N';
  complaint_hide = 'N';
  cust_complaint_show = 'N';
  complaint_det_other = 'N';
  closeverify = 'N';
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
  printer = '';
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
  predef_ord = 'N';
  book_order = '';
  create_cust = '';
  show_exp = '';
  expense_colyn = 'N';
  substorechk = '';
  purcounter = '';
  substore_admin = '';
  dysalw = '';
  billseq = '';
  billtype = '';
  allowpay = '';
  salecounter = '';
  pymt_list = 'Y';
  thermal_print = '';
  bl_kot = '';
  bl_bill = '';
  app_head = '';
  rate_editable = '';
  dis_invpay = '';
  notrestisurcpt = '';
  reduce_as = '';
  base_print = '';
  print_hsn = '';
  print_service = '';
  print_gst = '';
  print_allowed = '';
  print_kot_offcopy = '';
  print_pos_service = '';
  print_rest_off_copy = '';
  printto = '';
  tax_inclusive = '';
  sep_bill = '';
  newstock = '';
  guest_order = '';
  waiter_order = '';
  print_with_oci = '';
  cashcardyn = '';
  mod_rate = '';
  dx_cshcred = '';
  cur_symbol = '';
  comp_key = '';
  upload_img = '';
  img_cnt: string | number = 0;
  img_path = '';
  img_folder = '';
  flat_filepath = '';

  // Company
  varComp = '';
  varSdate = '';
  varEdate = '';
  varHomeState = '';
  varEmail = '';
  varCompGsTin = '';
  varCompAdd1 = '';
  varCompAdd2 = '';
  varCompAdd3 = '';
  varCompWebsite = '';
  varCompLogo = '';
  varCompMobile = '';
  varCompPhone = '';
  varCompYr = '';

  // Dealer
  party?: string;
  varParty = '';
  varGsTin = '';
  varAdd1 = '';
  varAdd2 = '';
  varAdd3 = '';
  varBgrp = '';
  agent?: string;
  varTerms = '';
  varMinOrdDt = '';

  // Settings that the start pages read after the login
  attendance_checkin_form = 'N';
  checkout_manadatory = 'N';
  current_party = 'N';
  default_followdt = '';
  disable_checkout = 'N';
  disable_expense = 'N';
  close_remark_allow = 'N';
  close_remark_label = '';
  feedback_allowed = 'N';
  showparty = 'N';
  showversion_on_checkin = 'N';
  other_buttons: GentblRow[] = [];
  whatspp_no = '';
  countrycode = '';
  feedback_rights_to_user = '';
  yearly_analysis_pwd = 'Y';
  allowed_yearly_analysis = '';
  SUBTYPE_ALLOWED = 'N';
  expense_mode = 'EXPENSE';
  transport_login_detail: AnyRow[] = [];
  gentbl_online_data: GentblRow[] = [];
  SUBADMINYN = '';
  SUBUSERS = '';
  subadmins: AnyRow[] = [];
  call_subadmin = 'NO';

  // What the shared components are opened with
  calledfor = '';
  partytype?: string;
  usrformlabel = '';
  userlist: UserListRow[] = [];
  complist?: AnyRow[];
  detaillist_label = '';
  gentbl_type = '';
  label = '';
  station?: string;
  stationorstate = '';
  ifstate = '';
  onlyshow_offline = '';
  param_list: AnyRow[] | VisitRow | GentblRow[] = [];
  userlist_m: UserListRow[] = [];
  userlist_sel: UserListRow[] = [];
  user_allocateto: UserListRow[] = [];
  followers: AnyRow[] | string = [];
  followlistfilter: AnyRow[] = [];
  dx_list: VisitRow | AnyRow[] = [];
  pop_state: AnyRow[] = [];
  checkoutparty: AnyRow[] = [];
  compliance_usrlist: AnyRow[] = [];
  grp_list: AnyRow[] = [];
  ctg_list: AnyRow[] = [];
  unit_list: AnyRow[] = [];
  hsn_list: AnyRow[] = [];
  project_status: AnyRow[] = [];
  verify_list: VisitRow | AnyRow[] = [];
  verify_close_list: AnyRow[] = [];
  wa_social_data: AnyRow | AnyRow[] = [];
  urlData: AnyRow[] = [];
  mode_arr: AnyRow[] = [];
  old_party = '';
  r_party_code = '';
  partydata: VisitRow[] | string = '';
  partyusr = '';
  partyall: boolean | string = '';
  partydt = '';
  partycolor = '';
  vstGrid?: AnyRow[];
  partyBack = '';
  windowheight = 100;

  // Who opened a page and where it returns
  calledfrom = '';
  calledfrom_dash = '';
  calledlogin = '';
  backfrom = '';
  backfromparty?: string;
  camera_called_from = '';
  attendance_calledby = '';
  k_calledfrom = '';
  called_from = '';
  pro_called_from = '';
  map_openfrom = '';
  passwordopen = 'XX';
  ATTENDANCE_DASH = 'N';

  // What a page hands over
  selected_party: SelectedPartyState;
  captureimage = '';
  chat_comp_id?: VisitRow;
  new_number = '';
  beat_sno = '';
  beat_vday?: string;
  partynm = '';
  gmap_list: VisitRow[] | string = '';
  gmap_usr = '';
  gmap_dt = '';
  mapCalled = '';
  usrDtData?: AnyRow[];
  vofdt = '';
  votdt = '';
  ana_fdt = '';
  ana_tdt = '';
  ana_opt = '';
  anlyfdt = '';
  anlytdt?: string;
  selMonth = '';
  currentcalltype = '';
  followupfilter = '';
  filter_to = '';
  mode = '';
  taskStUser = '';
  taskType = '';
  taskDashType = '';
  taskDashData: VisitRow[] = [];
  vstConsoleData: AnyRow[] = [];
  vstConsoleUser = '';
  vodash_data: AnyRow[] = [];
  partytype_list: AnyRow[] = [];
  SelectedProjectdet: AnyRow[] = [];
  expense_variables: AnyRow[] = [];
  expsense_ctg = '';
  rating = '0';
  rating_complaint = '';
  paid_amount = 0;
  user_tr = 0;
  compno = '';
  connusr = '';
  connstr?: string;
  collection_expense = 'EXPENSE';
  seg_val = 'TASK';
  main_entryUsr = '';
  allowed_partyphno = '';
  showParty = '';
  vstlst = '';
  service_count = '';
  COL_SALE_CALLED = '';
  c_checkattend: AnyRow[] = [];
  c_navParams_val: AnyRow[] = [];

  // The visit form, kept while the camera or the party form is open
  c_party = '';
  c_prodpitch = '';
  c_remark = '';
  c_followdt = '';
  c_action = '';
  c_rect_type = '';
  c_rect_no = '';
  c_paymt = '';
  c_amt = '';
  c_party_address = '';
  c_calltype = '';
  c_projectname = '';
  c_projecttype = '';
  c_mode_transport = '';
  c_mode_transport_rs = 0;
  c_meter = 0;
  c_booked_pcs = '';
  c_booked_parties = '';

  // Lists held for pickers
  stationlist: AnyRow[] = [];
  stationlist1: AnyRow[] = [];
  all_stations: AnyRow[] = [];
  all_states: AnyRow[] = [];
  allPartyList: PartyRow[] = [];

  // Status, banner and refresh requests
  netstatus: '' | 'NOT CONNECTED' | 'SERVER' = '';
  servicecalltype = '';
  current_pagenm = '';
  selectedpage = 'dashboard';
  version = '';
  showverno = '';
  apklink = '';
  call_afterlogin = 'NO';
  ActiveChat = 'NO';
  toggle?: boolean;
  refresh_newtask = '';
  refreshanalysis = 'NO';
  new_task_dismiss = 'XX';
  showview1 = '';
  varplatform = '';
  camera_savetype = 'BASE64';
  isLoading = false;
  showmenu = false;

  // Point of sale
  TYPE = 'PKG';
  sale_purchase = '';
  depart_code = '';
  show_seq = '';
  call_sz = '';
  kot_bellcnt = 0;
  masterrray_sk = '';
  getdata_sk?: AnyRow;
  filter_ctg = '';
  retail_mobile_tot = 0;
  retail_pdfData: AnyRow[] = [];
  floor_no = '';
  partial_allow = 'N';
  print_pdf = 'PRINT';
  showbills = '';
  rest_consum = '';
  live_sync = '';
  sepbill = '';
  kot_after_bill = '';
  hoshd = '';
  syncusr = '';
  syncstr = '';
  yr = '';
  kot_grp_ctg = '';
  complogo = '';
  company?: string;

  // Signals to the start pages; a value reaches only who listens at that moment
  loadedlogin = new Subject<number>();
  gentbl_online_status = new Subject<GentblRow[]>();
  party_online_status = new Subject<PartyRow[]>();
}

const keptAtLogout = ['main_varUrl', 'image_server', 'callUrl', 'api_key', 'HoursList', 'varplatform', 'print_pdf'];

/** Fields that start with a value get it back; one that starts unset is emptied by the kind of value that it holds. */
export function resetState(state: UserState): void {
  const held = state as unknown as Record<string, unknown>;
  for (const [name, start] of Object.entries(new UserState())) {
    if (!keptAtLogout.includes(name)) held[name] = start ?? emptied(held[name]);
  }
}

function emptied(value: unknown): unknown {
  if (typeof value === 'object') return [];
  if (typeof value === 'string') return '';
  return typeof value === 'number' ? 0 : value;
}
