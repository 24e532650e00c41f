import { AnyRow, GentblRow } from '../rows';
import { LoginState } from './login-state';

/** State that comes from the company's settings table and from the first requests after a login. */
export class SettingsState extends LoginState {
  /** Whether the settings table has arrived, even if empty. Until then, the switches below have their defaults. */
  hasSettings = false;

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
  SUBTYPE_ALLOWED = 'N';
  expense_mode = 'EXPENSE';
  transport_login_detail: AnyRow[] = [];
  gentbl_online_data: GentblRow[] = [];
  SUBADMINYN = '';
  SUBUSERS = '';
  call_subadmin = 'NO';

  // Nothing reads these yet
  countrycode = '';
  feedback_rights_to_user = '';
  yearly_analysis_pwd = 'Y';
  allowed_yearly_analysis = '';
  subadmins: AnyRow[] = [];
}
