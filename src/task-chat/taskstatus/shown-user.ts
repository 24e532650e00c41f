import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../platform/form';
import { StatusReply, UserListRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/request/answer';
import { companyUsers } from '../../shared/picker/company-users';
import { Pickers } from '../../shared/picker/pickers.service';

/** The user whose tasks a report shows: the current user, until an administrator picks another one. */
@Injectable()
export class ShownUser {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  readonly isAdmin = this.user.agent_dealer === 'ADMIN';
  name = this.user.varUsr;
  private users?: UserListRow[];

  /** The pairs at the beginning of every report's request. */
  asker = (): string => pairs({ LLUSR: this.user.varUsr, COMPNM: this.user.varComp });

  async getUserList(): Promise<void> {
    this.keep(await firstValueFrom(companyUsers(this.user)).catch(() => undefined));
  }

  private keep(answer?: StatusReply & { DATA?: UserListRow[] }): void {
    if (answer?.STATUS === 'success') this.users = answer.DATA ?? [];
  }

  /**
   * Lets an administrator pick a user, and returns whether one was picked. `again` is the Retry if the users can't be
   * loaded.
   */
  async choose(again: () => unknown): Promise<boolean> {
    if (!this.users) this.keep(await answerOf(this.user, companyUsers(this.user), again));
    const picked = this.users && (await this.pickers.oneUser(this.users));
    if (!picked?.USR) return false;
    this.name = this.user.taskStUser = picked.USR;
    return true;
  }
}
