import { AnalysisDateRow, ReportUserBlock } from '../rows/analysis';
import { StationRow } from '../rows/parties';
import { MilestoneRow } from '../rows/complaints';
import { AnyRow, GentblRow, PartyRow, SelectedPartyState, UserListRow, VisitRow } from '../rows';
import { SettingsState } from './settings-state';

/** What pages leave here for each other. Each group says who fills it. */
export class HandOvers extends SettingsState {
  // Whoever opens a list or a panel, through the pickers where they serve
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
  param_list: AnyRow[] | VisitRow | GentblRow[] | string = [];
  userlist_m: UserListRow[] = [];
  userlist_sel: UserListRow[] = [];
  user_allocateto: UserListRow[] = [];
  followers: AnyRow[] | string = [];
  followlistfilter: VisitRow[] = [];
  dx_list: VisitRow | AnyRow[] = [];
  pop_state: Pick<StationRow, 'STATE'>[] = [];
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
  windowheight = 100;

  // The party picker and the pages that save a party
  selected_party: SelectedPartyState;
  old_party = '';
  r_party_code = '';
  new_number = '';
  allowed_partyphno = '';

  // An analysis, for the list that shows its rows
  partydata: VisitRow[] | string = '';
  partyusr = '';
  partyall: boolean | string = '';
  partydt = '';
  partycolor = '';
  vstGrid?: VisitRow[];
  partyBack = '';
  usrDtData?: AnalysisDateRow[];
  vofdt = '';
  votdt = '';
  ana_fdt = '';
  ana_tdt = '';
  anlyfdt = '';
  anlytdt?: string;
  selMonth = '';
  currentcalltype = '';
  vstConsoleData: ReportUserBlock[] = [];
  vstConsoleUser = '';
  service_count = '';

  // Whoever opens the map
  gmap_list: VisitRow[] | string = '';
  gmap_usr = '';
  gmap_dt = '';
  mapCalled = '';
  map_openfrom = '';
  passwordopen = 'XX';
  /** How often a distance was stored anew: pages that show what days earn ask again when it grows. */
  distance_saves = 0;

  // A page that opens another one, so that it leads back
  calledfrom = '';
  calledfrom_dash = '';
  backfrom = '';
  backfromparty?: string;
  k_calledfrom = '';
  called_from = '';
  COL_SALE_CALLED = '';

  // The task pages
  chat_comp_id?: VisitRow;
  followupfilter = '';
  filter_to = '';
  mode = '';
  taskStUser = '';
  taskType = '';
  taskDashType = '';
  taskDashData: VisitRow[] = [];
  seg_val = 'TASK';
  compno = '';
  connusr = '';
  connstr?: string;

  // The dashboard and the attendance pages
  attendance_calledby = '';
  ATTENDANCE_DASH = 'N';

  // The beat visit, for the check-in and the order that it opens
  beat_sno = '';
  beat_vday?: string;
  partynm = '';

  // The expense and the feedback pages
  expense_variables: AnyRow[] = [];
  expsense_ctg = '';
  collection_expense = 'EXPENSE';
  rating = '0';
  rating_complaint = '';
  paid_amount = 0;
  user_tr = 0;
  SelectedProjectdet?: MilestoneRow & { bgcolor: string };

  // The capture page (the picture), and the form that opened it (whether it is about the working day)
  captureimage = '';
  camera_called_from = '';
  c_action = '';

  // The station picker and the party master
  stationlist: StationRow[] = [];
  stationlist1: StationRow[] = [];
  allPartyList: PartyRow[] = [];

  // Nothing reads these yet
  mode_arr: AnyRow[] = [];
  partytype_list: AnyRow[] = [];
  showParty = '';
  ana_opt = '';
  vodash_data: AnyRow[] = [];
  vstlst = '';
  pro_called_from = '';
  c_checkattend: AnyRow[] = [];
  all_stations: AnyRow[] = [];
  all_states: AnyRow[] = [];
}
