import { Subject } from 'rxjs';
import { AnyRow, GentblRow, PartyRow } from '../rows';
import { HandOvers } from './hand-overs';

/**
 * The state of the user's session: the login responses, the values that pages pass to each other, and the status that
 * all pages show. Flags are texts: "Y"/"N" from the server, "YES"/"NO" from the app. A field that the server didn't
 * send is undefined. A logout resets every field that isn't in `keptAtLogout`, so no field may hold a service.
 */
export class UserState extends HandOvers {
  // Status, banner and refresh requests
  netstatus: '' | 'NOT CONNECTED' | 'SERVER' = '';
  selectedpage = 'dashboard';
  version = '';
  showverno = '';
  ActiveChat = 'NO';
  refresh_newtask = '';
  refreshanalysis = 'NO';
  new_task_dismiss = 'XX';
  showview1 = '';
  varplatform = '';

  // Point of sale
  TYPE = 'PKG';
  sale_purchase = '';
  retail_mobile_tot = 0;
  live_sync = '';
  kot_after_bill = '';
  syncusr = '';
  syncstr = '';
  yr = '';
  kot_grp_ctg = '';

  // Signals to the start pages. Only pages that are subscribed at that moment get a value
  loadedlogin = new Subject<number>();
  gentbl_online_status = new Subject<GentblRow[]>();
  party_online_status = new Subject<PartyRow[]>();

  // Nothing reads these yet
  call_afterlogin = 'NO';
  toggle?: boolean;
  isLoading = false;
  showmenu = false;
  show_seq = '';
  company?: string;
  current_pagenm = '';
  apklink = '';
  camera_savetype = 'BASE64';
  depart_code = '';
  call_sz = '';
  kot_bellcnt = 0;
  masterrray_sk = '';
  getdata_sk?: AnyRow;
  filter_ctg = '';
  retail_pdfData: AnyRow[] = [];
  floor_no = '';
  partial_allow = 'N';
  print_pdf = 'PRINT';
  showbills = '';
  rest_consum = '';
  sepbill = '';
  hoshd = '';
  complogo = '';
}

const keptAtLogout = ['main_varUrl', 'image_server', 'callUrl', 'api_key', 'HoursList', 'varplatform', 'print_pdf'];

/** Resets each field to its initial value. A field without one is emptied according to the type of its value. */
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
