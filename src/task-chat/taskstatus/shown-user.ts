import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../platform/form';
import { UserListRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { Pickers } from '../../shared/pickers.service';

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
    const company = pairs({ company: this.user.varCompany, type: 'VIEW' });
    const answer = await firstValueFrom(this.user.subadmin(company)).catch(() => undefined);
    if (answer?.STATUS === 'success') this.users = answer.DATA ?? [];
  }

  /** Tells whether another user was chosen. */
  async choose(): Promise<boolean> {
    if (!this.users) await this.getUserList();
    const picked = await this.pickers.oneUser(this.users ?? []);
    if (!picked?.USR) return false;
    this.name = this.user.taskStUser = picked.USR;
    return true;
  }
}
