import { Component, DestroyRef, inject, input, output, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { SaveKey } from '../../../session/save-key';
import { UserService } from '../../../session/user/user.service';
import { FieldComponent } from '../../controls/field.component';
import { refuse } from '../../form/refuse';
import { ListFrameComponent } from '../frame/list-frame.component';
import { Mode } from '../modes';
import { save } from './save';

/** Defines a group of parties that get messages together. */
@Component({
  selector: 'app-sms-group',
  imports: [FieldComponent, FormsModule, ListFrameComponent],
  templateUrl: './sms-group.component.html',
  styleUrl: './form.scss',
})
export class SmsGroupComponent {
  private readonly user = inject(UserService);
  private readonly form = inject(DestroyRef);
  private readonly key = new SaveKey();
  readonly mode = input.required<Mode>();
  readonly picked = output<unknown>();

  protected pgrp_grp = '';
  protected pgrp_head = '';
  /** Whether the group is a WhatsApp group. */
  protected pgrp_grpid: 'Y' | 'N' = 'N';
  protected readonly saving = signal(false);

  async save(): Promise<void> {
    if (!this.pgrp_grp) return refuse(this.user, ['grp', 'GRP is missing']);
    if (!this.pgrp_head) return refuse(this.user, ['head', 'Heading is missing']);
    const group = { GRP: this.pgrp_grp, HEADING: this.pgrp_head, ID: this.pgrp_grpid };
    this.saving.set(true);
    const form = { script: 'pgrp_list.php', fields: group, done: 'Save Successfully', key: this.key };
    const saved = await save(this.user, form, () => this.save());
    this.saving.set(false);
    if (saved && !this.form.destroyed) this.picked.emit({ SAVE: 'Y' });
  }
}
