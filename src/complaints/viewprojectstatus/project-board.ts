import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { getFormatDt } from '../../platform/dates';
import { filled } from '../../platform/form';
import { sort_data } from '../../platform/rows';
import { onNewDay } from '../../platform/today';
import { GentblRow } from '../../session/rows';
import { ProjectStatusGroup } from '../../session/rows/complaints';
import { confirmed } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/request/answer';
import { ComplaintRules } from '../../shared/task/complaint-rules';
import { tellChats } from '../../shared/task/notices';
import { Overlays } from '../../shared/picker/overlays.service';
import type { TargetDateResult } from '../../shared/popover/dates/target-date.component';
import type { ProjectFilter, ProjectFilterResult } from '../../shared/popover/filters/project-filter.component';
import { BoardProject, BoardRow, filtered, filterOf, isOpen, renewed, searched } from '../board-rules';
import { sendSms } from '../notices';

/** The company's projects on the board, and what can be done with a milestone there. */
@Injectable()
export class ProjectBoard {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  private readonly rules = inject(ComplaintRules);

  /** All projects as the server sent them. The shown projects contain the same row objects. */
  private projectstatus1: BoardProject[] = [];
  readonly projectstatus = signal<BoardProject[]>([]);
  /** Counts the user's choices of what to show. After each one the list starts from its beginning. */
  readonly choice = signal(0);
  readonly loading = signal(true);
  /** Whether the projects couldn't be loaded. Then an empty board doesn't mean that there are none. */
  readonly failed = signal(false);
  readonly sortdt = signal(true);
  /** The card that the user is being asked to close. */
  readonly asked = signal<BoardRow | undefined>(undefined);
  private telegram_usr: GentblRow[] = [];
  private range = { fd_fdt: '', td_tdt: '' };
  /** The filter that the user has applied. */
  private chosen?: ProjectFilter;
  /** Decides whether a milestone that others allocate meanwhile appears on the board. */
  private keeps: (row: BoardRow) => boolean = isOpen;
  private readonly closing = new Set<BoardRow>();
  /** Counts the user's changes. A request that was sent before the last one may bring outdated rows. */
  private changes = 0;

  constructor() {
    onNewDay(() => void this.newDay());
  }

  /** On a new day there are fewer days left, and the filter for today's targets finds other milestones. */
  private async newDay(): Promise<void> {
    const { chosen } = this;
    await this.load();
    if (chosen?.type === 'TODAY TARGET' && chosen === this.chosen) this.choose(chosen);
  }

  /** Loads the board, or updates it with the changes of others. The rows that are shown stay on it. */
  readonly load = async (): Promise<void> => {
    this.loading.set(!this.projectstatus1.length);
    const { changes } = this;
    const answer: unknown = await answerOf(this.user, this.ask(), this.load);
    if (answer && changes !== this.changes) return this.load();
    this.failed.set(!answer);
    this.loading.set(false);
    if (!Array.isArray(answer)) return;
    const board = { all: this.projectstatus1, shown: this.projectstatus() };
    const { all, shown } = renewed(board, answer as ProjectStatusGroup[], this.keeps);
    this.projectstatus1 = all;
    this.projectstatus.set(shown);
  };

  private ask = () => this.user.getprostatus(filled({ projectname: this.user.currentcalltype }));

  readonly readRecipients = async (): Promise<void> => {
    const answer = await answerOf(this.user, this.user.gettelegram('TELEGRAM CHATID'), this.readRecipients);
    if (answer?.['TELEGRAM_USR']?.length) this.telegram_usr = answer['TELEGRAM_USR'];
  };

  // What is shown

  private show(projects: BoardProject[], keeps: (row: BoardRow) => boolean, chosen?: ProjectFilter): void {
    this.keeps = keeps;
    this.chosen = chosen;
    this.projectstatus.set(projects);
    this.choice.update(count => count + 1);
  }

  showOpen(): void {
    this.show(filtered(this.projectstatus1, isOpen), isOpen);
  }

  sortlist(): void {
    this.sortdt.update(ascending => !ascending);
    const sorted = ({ DATA, ...project }: BoardProject): BoardProject => ({
      ...project,
      DATA: sort_data([...DATA], 'DT', 'date', this.sortdt()),
    });
    this.projectstatus.update(projects => projects.map(sorted));
  }

  async presentPopover(event: Event): Promise<void> {
    const shared = { project_status: this.projectstatus1.map(project => ({ ...project })) };
    const panel = this.overlays.panel<ProjectFilterResult>('PROJECT DATA FILTER', event, this.range, '', shared);
    const [chosen] = (await panel) ?? [];
    if (chosen) this.choose(chosen);
  }

  private choose(chosen: ProjectFilter): void {
    const keeps = filterOf(chosen);
    if (!keeps) return;
    if (chosen.type === 'FILTER DATE') this.range = { fd_fdt: chosen.fdt ?? '', td_tdt: chosen.tdt ?? '' };
    this.show(filtered(this.projectstatus1, keeps), keeps, chosen);
  }

  search(term: string): void {
    this.show(searched(this.projectstatus1, term), () => !term);
  }

  /** Changes a row, and replaces its project so that it is drawn again. */
  private changed(row: BoardRow, change: Partial<BoardRow>): void {
    this.changes++;
    Object.assign(row, change);
    this.projectstatus.update(projects =>
      projects.map(project => (project.DATA.includes(row) ? { ...project } : project)),
    );
  }

  // What is done with a milestone

  async close(row: BoardRow): Promise<void> {
    // Ignore a double tap, which would ask twice.
    if (this.asked()) return;
    this.asked.set(row);
    const question = {
      header: `Close Lead -${row.COMPLAINT_NO ?? ''}`,
      subHeader: 'Do you really want to close task?',
      no: 'NO',
    };
    const agreed = await confirmed(this.user, question);
    this.asked.set(undefined);
    if (agreed) await this.closetask(row);
  }

  async closetask(row: BoardRow): Promise<void> {
    if (this.closing.has(row)) return;
    this.closing.add(row);
    const { user } = this;
    const [sno, followdt, complaint_no] = [row.SNO, row.FOLLOWUPDT, row.COMPLAINT_NO ?? ''];
    const complaint = { party: row.PARTY ?? '', calltype: '', complaint_no };
    const OTP = await this.rules.closingCode(complaint, () => this.closetask(row));
    if (OTP === undefined) return void this.closing.delete(row);
    const closed = { sno, followdt, action: 'CLOSE', type: user.app_type, complaint_no, ...(OTP && { OTP }) };
    const answer = await firstValueFrom(user.close_lead(filled(closed))).catch(() => undefined);
    this.closing.delete(row);
    user.showtoast(answer?.MESSAGE || 'Some error occurred in service');
    // If the response was lost, the user will close the task again, and the others are told then.
    if (!answer) return;
    if (answer.STATUS !== 'success') return this.load();
    this.changed(row, { FOLLOWACTION: 'CLOSE' });
    const remark = row.REMARKS ?? '';
    this.tell(` \n${complaint_no} task has been closed by ${user.varUsr} \n '${remark}'`);
    if (user.app_type !== 'COMPLAINT' || !row.PHONE || !complaint_no) return;
    const { varUsr: usr, varCompany: company } = user;
    await sendSms(user, { type: 'close', phone: row.PHONE, complaint_no, usr, remark, company });
  }

  async open_checkin(row: BoardRow): Promise<void> {
    const { user } = this;
    type Opened = Record<'action' | 'followdt' | 'remarks', string>;
    const opened = await this.overlays.panel<Opened>('OPEN CHECKIN', undefined, {}, '', { dx_list: { ...row } });
    if (!opened) return this.load();
    const keepsRemark = user.SUBADMINYN === 'Y' || user.agent_dealer === 'ADMIN';
    this.changed(row, {
      FOLLOWACTION: opened.action,
      P_USR: user.varUsr.toUpperCase(),
      FOLLOWUPDT: getFormatDt(opened.followdt),
      ...(!keepsRemark && { REMARKS: opened.remarks }),
    });
    this.tell(`\n${row.PARTY ?? ''} Lead has been opened by ${user.varUsr}\n${row.REMARKS ?? ''}`);
  }

  async updatetarget(row: BoardRow, event: Event): Promise<void> {
    const shared = { dx_list: { ...row } };
    const [moved] = (await this.overlays.panel<TargetDateResult>('Change Target date', event, {}, '', shared)) ?? [];
    if (moved?.status !== 'SUCCESS') return;
    this.changed(row, { TARGET_DATE: moved.target });
    // Load the board again, because the days that are left depend on the target date.
    await this.load();
  }

  gotodetail(row: BoardRow): void {
    this.user.SelectedProjectdet = row;
    void this.user.navCtrl.navigateForward('/projectdetail');
  }

  private tell = (text: string): void => tellChats(this.user, this.telegram_usr, text);
}
