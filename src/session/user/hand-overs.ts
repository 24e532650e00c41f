import {
  AnyRow,
  GentblRow,
  HsnRow,
  PartyRow,
  ProductDetailRow,
  SelectedPartyState,
  StationRow,
  UserListRow,
  VisitRow,
} from '../rows';
import { AnalysisDateRow, ReportUserBlock } from '../rows/analysis';
import { AttendanceState, OpenVisitRow } from '../rows/attendance';
import { ComplaintBillRow, ComplianceUserRow, MilestoneRow, ProjectStatusGroup } from '../rows/complaints';
import { CompanyConnectionRow } from '../rows/dashboard';
import { TaskDetails } from '../rows/tasks';
import { SettingsState } from './settings-state';

/** Values that pages pass to each other. The comment of each group names the pages that mainly set them. */
export class HandOvers extends SettingsState {
  // Set by the page that opens a list or a panel, or by `Pickers` on its behalf
  calledfor = '';
  partytype?: string;
  usrformlabel = '';
  userlist: UserListRow[] = [];
  complist?: CompanyConnectionRow[];
  detaillist_label = '';
  gentbl_type = '';
  label = '';
  station?: string;
  stationorstate = '';
  ifstate = '';
  onlyshow_offline = '';
  /** The rows of the open list. Their type depends on the page that opened it. */
  param_list: AnyRow[] | VisitRow | string = [];
  userlist_m: UserListRow[] = [];
  userlist_sel: UserListRow[] = [];
  user_allocateto: UserListRow[] = [];
  followers: UserListRow[] | string = [];
  followlistfilter: VisitRow[] = [];
  dx_list: VisitRow | MilestoneRow = {};
  pop_state: Pick<StationRow, 'STATE'>[] = [];
  checkoutparty: OpenVisitRow[] = [];
  compliance_usrlist: ComplianceUserRow[] = [];
  grp_list: ProductDetailRow[] = [];
  ctg_list: ProductDetailRow[] = [];
  unit_list: ProductDetailRow[] = [];
  hsn_list: HsnRow[] = [];
  project_status: ProjectStatusGroup[] = [];
  verify_list: VisitRow = {};
  verify_close_list: ComplaintBillRow[] = [];
  wa_social_data: VisitRow = {};
  urlData: TaskDetails[] = [];

  // Set by the party picker and by pages that save a party
  selected_party: SelectedPartyState;
  old_party = '';
  r_party_code = '';
  new_number = '';
  allowed_partyphno = '';

  // Set by an analysis page, for the list that shows its rows
  partydata: VisitRow[] | string = '';
  partyusr = '';
  partyall: boolean | string = '';
  partydt = '';
  vstGrid?: VisitRow[];
  partyBack = '';
  vofdt = '';
  votdt = '';
  ana_fdt = '';
  ana_tdt = '';
  anlyfdt = '';
  anlytdt?: string;
  currentcalltype = '';
  vstConsoleData: ReportUserBlock[] = [];
  vstConsoleUser = '';
  service_count = '';

  // Set by the page that opens the map
  gmap_list: VisitRow[] | string = '';
  gmap_usr = '';
  mapCalled = '';
  map_openfrom = '';
  passwordopen = 'XX';
  /** Counts the saves of distances. Pages that show the pay for working days load it again when this number grows. */
  distance_saves = 0;

  // Set by a page that opens another one, which leads back to it
  calledfrom = '';
  calledfrom_dash = '';
  backfrom = '';
  k_calledfrom = '';
  COL_SALE_CALLED = '';

  // Set by the task pages
  chat_comp_id?: VisitRow;
  followupfilter = '';
  filter_to = '';
  mode = '';
  taskStUser = '';
  taskType = '';
  taskDashType = '';
  taskDashData: VisitRow[] = [];
  connusr = '';
  connstr?: string;

  // Set by the dashboard and the attendance pages
  attendance_calledby = '';
  ATTENDANCE_DASH = 'N';

  // Set by the beat visit page, for the check-in or the order that it opens
  beat_sno = '';
  beat_vday?: string;
  partynm = '';

  // Set by the expense and the feedback pages
  expsense_ctg = '';
  collection_expense = 'EXPENSE';
  rating = '0';
  rating_complaint = '';
  paid_amount = 0;
  user_tr = 0;
  SelectedProjectdet?: MilestoneRow & { bgcolor: string };

  // Set by the form that opens the capture page: "ATTENDANCE" if the photo is for a working day
  c_action = '';

  // Set by the station picker and by party pages that load the list
  stationlist: StationRow[] = [];
  stationlist1: StationRow[] = [];

  // Nothing reads these yet
  windowheight = 100;
  partycolor = '';
  usrDtData?: AnalysisDateRow[];
  selMonth = '';
  gmap_dt = '';
  backfromparty?: string;
  called_from = '';
  seg_val = 'TASK';
  compno = '';
  captureimage = '';
  camera_called_from = '';
  allPartyList: PartyRow[] = [];
  expense_variables: object[] = [];
  mode_arr: GentblRow[] = [];
  partytype_list: GentblRow[] = [];
  showParty = '';
  ana_opt = '';
  vodash_data: VisitRow[] = [];
  vstlst = '';
  pro_called_from = '';
  c_checkattend: AttendanceState[] = [];
  all_stations: StationRow[] = [];
  all_states: StationRow[] = [];
}
