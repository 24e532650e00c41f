import { onlyMonth } from '../../platform/dates';
import { today } from '../../platform/today';
import type { VisitRow } from '../../session/rows/visits';
import type { UserService } from '../../session/user/user.service';
import { monthPeriod, Period } from './periods';

/** What was analysed. The party list reads it from the route's state. */
export interface AnalysisState {
  TASK_INSTANCE?: string;
  SEGMENT_VAL?: string;
  TASK_MODE?: string;
  FDT?: string;
  TDT?: string;
}

export interface Analysed {
  rows: VisitRow[];
  /** The user whose rows they are; "ALL" for everybody's. */
  usr: string;
  /** Set if all rows are of one day. */
  day?: string;
  colour?: string;
  /** Without a period, reports and the month view use the current month. */
  period?: Period;
  /** Set by the dashboard's search: the list then loads the company's labels for a complaint's details. */
  back?: 'DASHBOARD';
  state?: AnalysisState;
}

export const thisMonth = (): Period => ({ from: monthPeriod(onlyMonth(today())).from, to: today() });

/**
 * Opens the list of analysed rows. The list and its reports read all of these fields, so none may keep an earlier
 * value.
 */
export function openAnalysis(user: UserService, opened: Analysed): void {
  const { rows, usr, day = '', colour = '', period, back = '', state } = opened;
  const { from, to } = period ?? thisMonth();
  user.partytype = 'VPDASH';
  user.partydata = rows;
  user.partyusr = usr;
  user.partyall = usr === 'ALL';
  user.partydt = day;
  user.partycolor = colour;
  user.partyBack = back;
  user.ana_fdt = from;
  user.ana_tdt = to;
  user.vofdt = period?.from ?? '';
  user.votdt = period?.to ?? '';
  void user.navCtrl.navigateForward('/partylist', { state: { ...state, partytype: 'VPDASH', FDT: from, TDT: to } });
}
