import { GentblRow } from './rows';
import type { UserSettingsTable } from './user/settings-table';

const isOn = (row?: GentblRow): 'Y' | 'N' => (row?.NAME === 'Y' ? 'Y' : 'N');

/** The follow-up action that forms preselect: the last one that the company has marked as its default. */
export const presetAction = (actions?: readonly GentblRow[] | null): string =>
  actions?.findLast(({ YREGISTER }) => YREGISTER === 'Y')?.NAME ?? '';

/**
 * Copies the switches of the company's settings table to the user's state, where all pages read them. If the table has
 * no row of a type, its field keeps its value, unless the code below sets it to "N".
 */
export function applySettings(user: UserSettingsTable, rows: GentblRow[]): void {
  user.gentbl_online_data = rows;
  user.hasSettings = true;
  const of = (type: string) => user.filter_gentbl(type);
  const named = (type: string, set: (name: string) => void): void => {
    const [row] = of(type);
    if (row) set(row.NAME ?? '');
  };

  user.attendance_checkin_form = isOn(of('ATTENDANCE CHECKIN FORM')[0]);
  if (user.app_type === 'COMPLAINT') {
    named('FEEDBACK ALLOWED', name => (user.feedback_allowed = name));
    const rights = of('FEEDBACK RIGHTS').find(({ NAME }) => NAME === user.varUsr);
    if (rights) user.feedback_rights_to_user = user.varUsr;
    const [remark] = of('ALLOW CLOSE REMARK');
    if (remark) user.close_remark_allow = remark.PRODISC ?? '';
    if (remark) user.close_remark_label = remark.NAME ?? '';
  }
  named('CHECKOUT MANADATORY', name => (user.checkout_manadatory = name));
  named('CURRENT PARTY', name => (user.current_party = name === 'Y' ? 'Y' : 'N'));
  user.showversion_on_checkin = isOn(of('VERSION ON CHECKIN')[0]);
  user.disable_checkout = isOn(of('DISABLE CHECKOUT')[0]);
  const expense = of('DASHBOARD BUTTONS').findLast(({ PRODISC, PRODCONS }) => PRODISC === '4' && PRODCONS);
  if (expense) user.expense_mode = (expense.PRODCONS as string).toUpperCase();
  applyTransport(user, of('TRANSPORT ATTENDANCE CHECKIN')[0]);
  if (of('CHECKIN BUTTONS').length) user.other_buttons = of('CHECKIN BUTTONS');
  named('SHOWALLPARTY', name => (user.showparty = name));
  named('DEFAULT FOLLOWDT', name => (user.default_followdt = name));
  named('DISABLE EXPENSE', name => (user.disable_expense = name));
}

export function applyTransport(user: UserSettingsTable, row?: GentblRow): void {
  const on = row?.NAME === 'Y';
  user.transport_attendance_checkin = on ? 'Y' : 'N';
  user.transport_attendance_checkin_disable = on ? (row.PRODISC ?? '') : 'N';
  user.transport_attendance_checkin_visible = on ? (row.PRODCONS ?? '') : 'N';
}

/** Stores which fields the visit forms show. Without a stored list they show all. */
export async function keepVisibility(user: UserSettingsTable): Promise<void> {
  const rows = user.filter_gentbl('CHECKIN VISIBLE ONOFF');
  if (rows.length) await user.storage.set('CHECKINVISIBLEONOFF', rows);
}
