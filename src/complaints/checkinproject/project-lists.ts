import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Observable } from 'rxjs';
import { filled } from '../../platform/form';
import { GentblRow, UserListRow } from '../../session/rows';
import { CheckProjectRow } from '../../session/rows/complaints';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/answer';
import { companyUsers } from '../../shared/company-users';
import { fixedType, hasFixedType } from '../call-type';
import { presetAction } from '../preset-action';

/** What the project form offers to choose from. */
@Injectable()
export class ProjectLists {
  private readonly user = inject(UserService);

  user_list: UserListRow[] = [];
  followList: GentblRow[] = [];
  projecttypeList: GentblRow[] = [];
  currentcalllist: GentblRow[] = [];
  telgram_chatid: GentblRow[] = [];
  telegram_usr: GentblRow[] = [];
  /** The action that the company presets. */
  action = '';
  /** The one type with which the user works. */
  fixed = '';
  /** The lists without which the form has nothing to show. */
  skeletonscr = false;

  async load(): Promise<void> {
    const { user } = this;
    const creates = user.complaint_allowed === 'Y';
    await Promise.all([
      this.refresh(),
      this.take(companyUsers(user), ({ STATUS, DATA }) => {
        if (STATUS === 'success') this.user_list = DATA ?? [];
      }),
      this.sequence(),
      creates &&
        this.take(user.p_service<{ TYPE?: GentblRow[] }[]>('ctg.php'), ([answer]) => {
          this.projecttypeList = answer?.TYPE ?? [];
        }),
    ]);
  }

  private readonly sequence = async (): Promise<void> => {
    if (hasFixedType(this.user)) this.fixed = (await fixedType(this.user, this.sequence)) ?? this.fixed;
  };

  async refresh(): Promise<void> {
    const { user } = this;
    this.skeletonscr = !this.followList.length;
    await Promise.all([
      this.take(user.get_Gentvlvstlist(), ({ FOLLOWUP, CURRENT_CALL_TYPE }) => {
        if (FOLLOWUP?.length) this.followList = FOLLOWUP;
        if (CURRENT_CALL_TYPE?.length) this.currentcalllist = CURRENT_CALL_TYPE;
        if (user.shwfollowdt === 'Y') this.action = presetAction(this.followList);
      }).finally(() => (this.skeletonscr = false)),
      this.take(user.gettelegram('TELEGRAM CHATID'), answer => {
        if (answer['TELEGRAM CHATID']?.length) this.telgram_chatid = answer['TELEGRAM CHATID'];
        if (answer['TELEGRAM_USR']?.length) this.telegram_usr = answer['TELEGRAM_USR'];
      }),
    ]);
  }

  /** The project's milestones as the service knows them: none for a new project, nothing after a failure. */
  async getprojectdetail(PARTY: string): Promise<CheckProjectRow[] | undefined> {
    const request = this.user.p_service<{ status?: string; message?: string; detail?: CheckProjectRow[] }>(
      'checkproject.php',
      filled({ PARTY }),
    );
    const answer = await firstValueFrom(request).catch(() => undefined);
    if (!answer) this.user.internetchecker();
    else if (answer.status !== 'success') this.user.showtoast(answer.message ?? '');
    return answer?.status === 'success' ? (answer.detail ?? []) : undefined;
  }

  private async take<T>(request: Observable<T>, keep: (answer: T) => void): Promise<void> {
    const answer = await answerOf(this.user, request, () => this.take(request, keep));
    if (answer) keep(answer);
  }
}
