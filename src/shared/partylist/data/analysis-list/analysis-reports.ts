import { firstValueFrom } from 'rxjs';
import { getFormatDt } from '../../../../platform/dates';
import { pairs, stamp } from '../../../../platform/form';
import { inReportWindow } from '../../../../platform/windows';
import { AnyRow, ErrocrRow, VisitRow } from '../../../../session/rows';
import { UserService } from '../../../../session/user/user.service';
import type { AnalysisState } from '../../../report/open-analysis';
import { downloadReport } from '../../../report/report-file';

const shownDay = (day: string): string => (day ? getFormatDt(day) : '');
const addressOf = (user: UserService): string =>
  [user.varCompAdd1, user.varCompAdd2, user.varCompAdd3].filter(Boolean).join('');

/** The parameters that the requests of all reports have in common. */
const commonFields = ({ varUsr, varComp }: UserService): string => pairs({ LLUSR: varUsr, COMPNM: varComp });

/** The period that the analysis was showing. */
function periodOf({ ana_fdt, ana_tdt }: UserService) {
  const [fdt, tdt] = [shownDay(ana_fdt), shownDay(ana_tdt)];
  return { fdt, tdt, heading: `From : ${fdt}  To : ${tdt}` };
}

/** Opens the report's window at once, and prints the rows there when they have arrived. */
const printRows = <Row>(user: UserService, answer: Promise<Row[] | undefined>, print: (data: string) => unknown) =>
  inReportWindow(async () => {
    const rows = await answer;
    if (rows?.length) await print(JSON.stringify(rows));
    else user.showtoast('No data found.');
    return !!rows?.length;
  });

export function timingSheet(user: UserService, name: string): Promise<void> {
  const { fdt, tdt, heading } = periodOf(user);
  const body = commonFields(user) + pairs({ visituser: name, fdt, tdt }) + stamp() + pairs({ singleparty: 'N' });
  return printRows(user, firstValueFrom(user.p_service<AnyRow[]>('attendanceReport.php', body)), data1 =>
    user.timingSheet({
      data1,
      visituser: name,
      topheader: user.varCompany,
      subheader1: addressOf(user),
      subheader2: heading,
      subheader3: `Timing Sheet of ${name}`,
      reportname: '',
      type: 'DATEWISE',
    }),
  );
}

export function datewiseReport(user: UserService, name: string): Promise<void> {
  const { fdt, tdt } = periodOf(user);
  const visituser = `'${name}'`;
  const body =
    pairs({ apptype: user.app_type }) +
    commonFields(user) +
    pairs({ visituser, fdt, tdt }) +
    stamp() +
    pairs({ calltypefltr: '', followupfltr: '' });
  const answer = firstValueFrom(user.p_service<{ DATA?: VisitRow[] }>('dorvik_dtwiseRprt_pdf.php', body));
  const rows = answer.then(reply => reply?.DATA);
  return printVisits(user, visituser, rows);
}

export function customerHistory(user: UserService, party: string): Promise<void> {
  const { fdt, tdt } = periodOf(user);
  const body = commonFields(user) + pairs({ party, fdt, tdt }) + stamp();
  return printVisits(user, 'ALL', firstValueFrom(user.p_service<VisitRow[]>('cusHstRprt.php', body)));
}

const printVisits = (user: UserService, visituser: string, answer: Promise<VisitRow[] | undefined>): Promise<void> =>
  printRows(user, answer, async data1 =>
    user.analysis_report({
      data1,
      visituser,
      topheader: user.varCompany,
      subheader1: addressOf(user),
      subheader2: periodOf(user).heading,
      usrdata: '',
      reportname: '',
      reporttype: user.shwamt === 'Y' && user.shwpymt === 'Y' ? 'AMOUNT' : 'REMARKS',
      hide_endday: await hideEndOfDay(user),
    }),
  );

/** Whether reports leave out end-of-day entries. If this setting can't be loaded, the report is printed anyway. */
async function hideEndOfDay(user: UserService): Promise<string> {
  const type = 'HIDE END OF DAY';
  const answer = await firstValueFrom(user.selectdata_parameter('', type)).catch(() => undefined);
  return answer?.[0]?.[type]?.[0]?.NAME ?? '';
}

export async function taskSheet(user: UserService, rows: VisitRow[], state: AnalysisState): Promise<void> {
  if (!rows.length) return user.showtoast('No data found.');
  const { SEGMENT_VAL = '', FDT = '', TDT = '' } = state;
  const [fdt, tdt] = [shownDay(FDT), shownDay(TDT)];
  const data = JSON.stringify(rows);
  downloadReport(user, await firstValueFrom(user.register_excel(data, `${fdt} To ${tdt}`, SEGMENT_VAL, fdt, tdt, '')));
}

export type HistoryReply = ErrocrRow[] | { STATUS?: string; VISITS?: VisitRow[] };

/** All entries of one task of a party. */
export function taskHistory(user: UserService, party: string, complaint_no: string, segment_val: string) {
  const visituser = user.agent_dealer === 'ADMIN' ? 'ALL' : user.varUsr;
  const body =
    commonFields(user) +
    pairs({ visituser, fdt: '', tdt: '', type: 'NODATE', party }) +
    stamp() +
    pairs({ complaint: user.app_type, complaint_no, segment_val, chatallowed: 'Y' });
  return firstValueFrom(user.p_service<HistoryReply>('dashboard_vpfo_complaint.php', body));
}
