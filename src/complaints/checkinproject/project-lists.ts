import { Injectable } from '@angular/core';
import { filled } from '../../platform/form';
import { GentblRow } from '../../session/rows';
import { CheckProjectRow } from '../../session/rows/complaints';
import { answerOf } from '../../shared/request/answer';
import { WorkLists } from '../work-form/work-lists';

/** The choices of the project form. */
@Injectable()
export class ProjectLists extends WorkLists {
  projecttypeList?: GentblRow[];
  /** Whether the lists are loading without which the form has nothing to show. */
  skeletonscr = false;

  async load(): Promise<void> {
    const creates = this.user.complaint_allowed === 'Y';
    await Promise.all([this.refresh(), this.users(), this.sequence(), creates && this.projectTypes()]);
  }

  async refresh(): Promise<void> {
    this.skeletonscr = !this.followList;
    await Promise.all([this.types().finally(() => (this.skeletonscr = false)), this.chats()]);
  }

  /** A save needs the list of actions, because it contains the action that the company presets. */
  async isKnown(): Promise<boolean> {
    return !!(await this.actions());
  }

  readonly kinds = () => this.arrived(() => this.projecttypeList, this.projectTypes);

  private readonly projectTypes = (): Promise<void> =>
    this.take(this.projectTypes, this.user.p_service<{ TYPE?: GentblRow[] }[]>('ctg.php'), ([answer]) => {
      this.projecttypeList = answer?.TYPE ?? [];
    });

  /** Loads the milestones of a project as the server knows them: empty for a new project, undefined after a failure. */
  async getprojectdetail(PARTY: string, again: () => unknown): Promise<CheckProjectRow[] | undefined> {
    const request = this.user.p_service<{ status?: string; message?: string; detail?: CheckProjectRow[] }>(
      'checkproject.php',
      filled({ PARTY }),
    );
    const answer = await answerOf(this.user, request, again);
    if (answer?.status === 'success') return answer.detail ?? [];
    if (answer) this.user.showtoast(answer.message ?? '');
    return undefined;
  }
}
