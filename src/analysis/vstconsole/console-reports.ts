import { inject, Injectable } from '@angular/core';
import { getFormatDt } from '../../platform/dates';
import { Fields, filled, stamp } from '../../platform/form';
import { inReportWindow, staysHere } from '../../platform/windows';
import type { ReportGroup, ReportReply, ReportUserBlock } from '../../session/rows/analysis';
import type { AnyRow } from '../../session/rows/common';
import { confirmed } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { chosenUser, dayEndUser, generalUser, ReportUser, shownUser } from './report-user';

/** The console's period and filters, which also apply to its reports. */
export interface Covered {
  shwfdt: string;
  shwtdt: string;
  usernm: string;
  calltypefltr: string;
  followupfltr: string;
  filterType: '' | 'CALLTYPE' | 'FOLLOWUP';
  fltrname: string;
  hide_end_of_day: string;
}

/** Administrators get the users' blocks in groups. */
type Block = ReportUserBlock | ReportGroup;
type Reply = ReportReply<Block> & { METER_EXIST?: string };
/**
 * Prints the response into the report window `shown`. Returns false if there is nothing to print. It may ask the user a
 * question only while `isHere` returns true.
 */
type Print = (
  answer: Reply,
  covered: Covered,
  who: ReportUser,
  shown: Window | null,
  isHere: () => boolean,
) => boolean | Promise<boolean>;

interface Report {
  script: string;
  who(user: UserService, usernm: string): ReportUser;
  fields?: (user: UserService) => Fields;
  print: Print;
}

/** The blocks of all users, without the groups in which administrators get them. Empty lists may arrive as null. */
const ungrouped = (data: Block[]): ReportUserBlock[] =>
  data
    .flatMap(block => ('USERS' in block ? (block.USERS ?? []) : block))
    .map(user => ({
      ...user,
      USRDET: (user.USRDET ?? []).map(day => ({ ...day, DETAILS: day.DETAILS ?? [] })),
    }));

/** Whether any distance was measured on these days. */
const hasDistances = (data: Block[]): boolean =>
  ungrouped(data).some(({ USRDET }) =>
    USRDET.some(({ DETAILS }) => DETAILS.some(({ DIST_MTR }) => Number(DIST_MTR ?? 0) !== 0)),
  );

/** The reports of the visit console. Each loads its rows, and posts them to the script that prints them. */
@Injectable()
export class ConsoleReports {
  private readonly user = inject(UserService);
  private running = false;

  private readonly rate = ({ comp_travel_rate_km }: UserService): Fields => ({ comp_travel_rate_km });

  private readonly reports: Record<string, Report> = {
    R1: {
      script: 'dorvik_dtwiseRprt.php',
      who: generalUser,
      print: (answer, covered, who) => this.general(answer, covered, who),
    },
    R2: this.dayEnd('disTravelAmtRprt.php', form => this.user.distance_report(form)),
    R5: this.dayEnd('dayEnd_withoutSubAdm.php', form => this.user.distance_report_without_subadm(form)),
    R3: this.summary('DATEWISE'),
    R4: this.summary('USERWISE'),
    DL_MKT_RPT: {
      script: 'dailyMktRprt.php',
      who: chosenUser,
      fields: user => ({ ...this.rate(user), camera_cloud_yn: user.camera_cloud_yn }),
      print: ({ DATA }, covered, who) => {
        if (!this.hasRows(DATA)) return false;
        this.user.dailyRprt({ ...this.form(covered, who, DATA), reportname: '' });
        return true;
      },
    },
    DER: {
      script: 'disTravelAmtRprt.php',
      who: dayEndUser,
      fields: this.rate,
      print: (answer, covered) => this.showDays(answer, covered),
    },
  };

  async run(code: string, covered: Covered): Promise<void> {
    if (this.running) return;
    if (code === 'SUM_MKT_RPT') return this.sumMktrpt(covered);
    const report = this.reports[code];
    const who = report.who(this.user, covered.usernm);
    const again = (): unknown => this.run(code, covered);
    const isHere = staysHere();
    const print = async (shown: Window | null): Promise<boolean> => {
      const answer = await (shown ? this.ask(report, covered, who, again) : this.askHere(report, covered, who, again));
      // Without a report window, the report would interrupt users who have gone on to another page.
      return !!answer && (!!shown || isHere()) && report.print(answer, covered, who, shown, isHere);
    };
    this.running = true;
    try {
      await (code === 'DER' ? print(null) : inReportWindow(print));
    } finally {
      this.running = false;
    }
  }

  private ask({ script, fields }: Report, covered: Covered, who: ReportUser, again: () => unknown) {
    const request = this.user.p_service<Reply>(script, this.body(covered, who, fields?.(this.user)));
    return answerToSave(this.user, request, again);
  }

  /**
   * Shows a loading message, for reports without a window. Behind a report window, the browser would pause this page,
   * and the message could neither open nor close.
   */
  private async askHere(...all: Parameters<ConsoleReports['ask']>) {
    const overlay = await this.user.showLoading_msg('Please Wait');
    const answer = await this.ask(...all);
    await this.user.dismiss(overlay);
    return answer;
  }

  private body(covered: Covered, { asked: visituser }: ReportUser, rest: Fields = {}): string {
    const { SUBADMINYN: subadmin, SUBUSERS: subusers, varUsr: LLUSR, varComp: COMPNM } = this.user;
    const { calltypefltr, followupfltr } = covered;
    const period = { fdt: getFormatDt(covered.shwfdt), tdt: getFormatDt(covered.shwtdt) };
    return (
      filled({ subadmin, subusers, LLUSR, COMPNM, visituser, ...period }) +
      stamp() +
      filled({ calltypefltr, followupfltr, ...rest })
    );
  }

  /** The fields that all reports have in common: the rows, and the heading that is printed above them. */
  private form(covered: Covered, { printed }: ReportUser, DATA: unknown) {
    const { varCompany, varCompAdd1, varCompAdd2, varCompAdd3 } = this.user;
    return {
      data1: JSON.stringify(DATA),
      visituser: printed,
      topheader: varCompany,
      subheader1: [varCompAdd1, varCompAdd2, varCompAdd3].filter(Boolean).join(''),
      subheader2: `From : ${getFormatDt(covered.shwfdt)}  To : ${getFormatDt(covered.shwtdt)}`,
      usrdata: '',
    };
  }

  private filterLine({ filterType, fltrname }: Covered): string {
    if (!filterType) return '';
    return `${filterType === 'CALLTYPE' ? 'Current Call Type' : 'Follow Up Type'} : ${fltrname}`;
  }
  private get reporttype(): string {
    return this.user.shwamt === 'Y' && this.user.shwpymt === 'Y' ? 'AMOUNT' : 'REMARKS';
  }

  private hasRows(DATA?: Block[] | null): DATA is Block[] {
    if (DATA !== undefined && !DATA?.length) this.user.showtoast('No Data Found');
    return !!DATA?.length;
  }

  /** The general report: all entries, and the users who made none. */
  private async general({ DATA }: Reply, covered: Covered, who: ReportUser): Promise<boolean> {
    if (!this.hasRows(DATA)) return false;
    const request = this.user.p_service<{ USERLIST?: AnyRow[] }>('dorvik_usrNillEntry.php', this.body(covered, who));
    const silent = await answerOf(this.user, request);
    if (silent?.USERLIST === undefined) return false;
    this.user.analysis_report({
      ...this.form(covered, who, DATA),
      usrdata: JSON.stringify(silent.USERLIST ?? []),
      reportname: this.filterLine(covered),
      reporttype: this.reporttype,
      hide_endday: covered.hide_end_of_day,
    });
    return true;
  }

  private dayEnd(script: string, open: (form: Parameters<UserService['distance_report']>[0]) => void): Report {
    const print: Print = async ({ DATA }, covered, who, shown, isHere) => {
      if (!this.hasRows(DATA)) return false;
      const { varUsr: loginuser, SUBADMINYN: subadmin } = this.user;
      const heads = { reportname: this.filterLine(covered), reporttype: this.reporttype };
      const show = (): void => open({ ...this.form(covered, who, DATA), ...heads, loginuser, subadmin });
      if (!hasDistances(DATA) && isHere()) {
        // The question is on this page, so the window that covers it must close. "Yes" opens a new one within its tap.
        shown?.close();
        return this.wantsWithout(show);
      }
      show();
      return true;
    };
    return { script, who: dayEndUser, fields: this.rate, print };
  }

  private wantsWithout(acts?: () => void): Promise<boolean> {
    const message = 'Distance not calulated , still want to proceed ? ';
    return confirmed(this.user, { message, backdropDismiss: false, acts });
  }

  /** Shows the report on a page of the app, day by day. */
  private async showDays({ DATA }: Reply, { usernm }: Covered): Promise<boolean> {
    if (!this.hasRows(DATA)) return false;
    if (!hasDistances(DATA) && !(await this.wantsWithout())) return false;
    this.user.vstConsoleUser = shownUser(this.user, usernm);
    this.user.vstConsoleData = ungrouped(DATA);
    await this.user.navCtrl.navigateForward('/dayend-report');
    return true;
  }

  private summary(type: 'DATEWISE' | 'USERWISE'): Report {
    const print: Print = ({ DATA, METER_EXIST }, covered, who) => {
      if (!this.hasRows(DATA)) return false;
      const meter_exist = (this.user.shwmeter === 'Y' && METER_EXIST) || 'N';
      const form = this.form(covered, who, DATA);
      this.user.distance_report_summ({ meter_exist, ...form, reportname: '', reporttype: type });
      return true;
    };
    return { script: 'dayEndSumm.php', who: chosenUser, fields: user => ({ type, ...this.rate(user) }), print };
  }

  /** This report's script loads the rows itself. It decodes three of its values twice, so they are encoded twice. */
  private sumMktrpt(covered: Covered): void {
    const { user } = this;
    const { topheader, subheader1, subheader2 } = this.form(covered, { asked: 'ALL', printed: 'ALL' }, []);
    user.commonPDF('sumMrktRprt.php', {
      CNSTR: user.varCstr,
      USR: user.varCusr,
      IMGPATH: user.varimgpath,
      bgrp: user.varBgrp,
      tz: encodeURIComponent(user.timezone),
      loggedinuser: encodeURIComponent(user.varUsr),
      agent_dealer: user.agent_dealer,
      company: user.varCompany,
      LLUSR: user.varUsr,
      COMPNM: encodeURIComponent(user.varComp),
      visituser: 'ALL',
      fdt: getFormatDt(covered.shwfdt),
      tdt: getFormatDt(covered.shwtdt),
      calltypefltr: covered.calltypefltr,
      followupfltr: covered.followupfltr,
      comp_travel_rate_km: user.comp_travel_rate_km,
      camera_cloud_yn: user.camera_cloud_yn,
      topheader,
      subheader1,
      subheader2,
    });
  }
}
