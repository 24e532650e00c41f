import { Component, DestroyRef, inject, input, output } from '@angular/core';
import { filled } from '../../../platform/form';
import { StatusReply, UserListRow } from '../../../session/rows';
import { MarkedUserRow } from '../../../session/rows/dashboard';
import { UserService } from '../../../session/user/user.service';
import { formParts } from '../../../shared/form/form-parts';
import { answerToSave } from '../../../shared/request/answer';
import { Pickers } from '../../../shared/picker/pickers.service';
import { refuse } from '../../../shared/form/refuse';
import { leadersOf, usersOf } from '../marks';

/** Assigns a user to a sub-admin. */
@Component({
  selector: 'app-mapping',
  imports: [formParts],
  template: `
    <form class="form-card" (ngSubmit)="saveusermap()">
      <div class="form" [inert]="busy">
        <button appField="Subadmin" icon="people-outline" needed name="subadmin" (click)="choose('subadmin')">
          <output>{{ chosen.subadmin }}</output>
        </button>
        <button appField="Users" icon="person-outline" needed name="user" (click)="choose('user')">
          <output>{{ chosen.user }}</output>
        </button>
      </div>
      <app-form-foot>
        <button class="main-action" type="submit" [appBusy]="busy">Save</button>
      </app-form-foot>
    </form>
  `,
  styleUrl: './mapping.component.scss',
})
export class MappingComponent {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  /** Checked before a picker opens, since its list may arrive after the user has left this form. */
  private readonly life = inject(DestroyRef);
  /** Returns all users with their marks, and loads them if necessary. */
  readonly everybody = input.required<() => Promise<MarkedUserRow[]>>();
  readonly saved = output();

  protected chosen = { subadmin: '', user: '' };
  busy = false;

  get isEntered(): boolean {
    return !!(this.chosen.subadmin || this.chosen.user);
  }

  protected async choose(field: 'subadmin' | 'user'): Promise<void> {
    const everybody = await this.everybody()();
    if (!everybody.length || this.life.destroyed) return;
    const rows = field === 'subadmin' ? leadersOf(everybody) : usersOf(everybody);
    const picked = await this.pickers.oneUser(rows as UserListRow[]);
    if (picked) this.chosen[field] = picked.NAME ?? '';
  }

  protected readonly saveusermap = async (): Promise<void> => {
    if (this.busy) return;
    if (!this.chosen.subadmin) return refuse(this.user, ['subadmin', 'Please Select Subadmin.']);
    if (!this.chosen.user) return refuse(this.user, ['user', 'Please Select User.']);
    this.busy = true;
    const request = this.user.subadmin<StatusReply>(filled({ type: 'SAVE_USER', ...this.chosen }));
    const answer = await answerToSave(this.user, request, this.saveusermap);
    this.busy = false;
    if (!answer?.STATUS) return;
    this.chosen = { subadmin: '', user: '' };
    const texts: Record<string, string> = { success: 'Saved Successfully.', exists: 'Already Mapped.' };
    this.user.showtoast(texts[answer.STATUS] ?? answer.MESSAGE ?? '');
    if (answer.STATUS === 'success') this.saved.emit();
  };
}
