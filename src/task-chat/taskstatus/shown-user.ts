import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../platform/form';
import { StatusReply, UserListRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/request/answer';
import { companyUsers } from '../../shared/picker/company-users';
import { Pickers } from '../../shared/picker/pickers.service';

/** Whose tasks a report shows: the user's own, until an administrator chooses somebody else. */
@Injectable()
export class ShownUser {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  readonly isAdmin = this.user.agent_dealer === 'ADMIN';
  name = this.user.varUsr;
  private users?: UserListRow[];

  /** What every report asks for first. */
  asker = (): string => pairs({ LLUSR: this.user.varUsr, COMPNM: this.user.varComp });

  async getUserList(): Promise<void> {
    this.keep(await firstValueFrom(companyUsers(this.user)).catch(() => undefined));
  }

  private keep(answer?: StatusReply & { DATA?: UserListRow[] }): void {
    if (answer?.STATUS === 'success') this.users = answer.DATA ?? [];
  }

  /** Tells whether another user was chosen. A Retry for the missing list runs `again`. */
  async choose(again: () => unknown): Promise<boolean> {
    if (!this.users) this.keep(await answerOf(this.user, companyUsers(this.user), again));
    const picked = this.users && (await this.pickers.oneUser(this.users));
    if (!picked?.USR) return false;
    this.name = this.user.taskStUser = picked.USR;
    return true;
  }
}
