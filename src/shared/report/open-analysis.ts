import { onlyMonth } from '../../platform/dates';
import { today } from '../../platform/today';
import type { VisitRow } from '../../session/rows/visits';
import type { UserService } from '../../session/user/user.service';
import { monthPeriod, Period } from './periods';

/** The analysis behind the rows, as the list reads it from the route. */
export interface AnalysisState {
  TASK_INSTANCE?: string;
  SEGMENT_VAL?: string;
  TASK_MODE?: string;
  FDT?: string;
  TDT?: string;
}

export interface Analysed {
  rows: VisitRow[];
  /** Whose rows they are; "ALL" for everybody's. */
  usr: string;
  /** The one day that they are of. */
  day?: string;
  colour?: string;
  /** Without a chosen one, reports and the month view take this month. */
  period?: Period;
  /** The dashboard's search wants more of a complaint. */
  back?: 'DASHBOARD';
  state?: AnalysisState;
}

export const thisMonth = (): Period => ({ from: monthPeriod(onlyMonth(today())).from, to: today() });

/** Opens the list of analysed rows. The list and its reports read all of these fields, so each opening sets them all. */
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
