import { Component, DestroyRef, inject, input, output, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { SaveKey } from '../../../session/save-key';
import { UserService } from '../../../session/user/user.service';
import { FieldComponent } from '../../controls/field.component';
import { askBeforeClosing } from '../../form/leaving';
import { refuse } from '../../form/refuse';
import { UnsavedForm } from '../../form/unsaved-form';
import { ListFrameComponent } from '../frame/list-frame.component';
import { Mode } from '../modes';
import { save } from './save';

/** A form to define a group of parties that get messages together. */
@Component({
  selector: 'app-sms-group',
  imports: [FieldComponent, FormsModule, ListFrameComponent],
  templateUrl: './sms-group.component.html',
  styleUrl: './form.scss',
  providers: [UnsavedForm],
})
export class SmsGroupComponent {
  private readonly user = inject(UserService);
  private readonly form = inject(DestroyRef);
  private readonly key = new SaveKey();
  private readonly unsaved = inject(UnsavedForm);
  readonly mode = input.required<Mode>();
  readonly picked = output<unknown>();

  protected pgrp_grp = '';
  protected pgrp_head = '';
  /** Whether the group is a WhatsApp group. */
  protected pgrp_grpid: 'Y' | 'N' = 'N';
  protected readonly saving = signal(false);

  constructor() {
    askBeforeClosing(() => this.unsaved.mayBeLeft(this.entered, this.saving()));
  }

  private get entered(): object {
    return { grp: this.pgrp_grp, head: this.pgrp_head };
  }

  async save(): Promise<void> {
    if (!this.pgrp_grp) return refuse(this.user, ['grp', 'GRP is missing']);
    if (!this.pgrp_head) return refuse(this.user, ['head', 'Heading is missing']);
    const group = { GRP: this.pgrp_grp, HEADING: this.pgrp_head, ID: this.pgrp_grpid };
    this.saving.set(true);
    const form = { script: 'pgrp_list.php', fields: group, done: 'Save Successfully', key: this.key };
    const saved = await save(this.user, form, () => this.save());
    this.saving.set(false);
    if (saved) this.unsaved.begin(this.entered);
    if (saved && !this.form.destroyed) this.picked.emit({ SAVE: 'Y' });
  }
}
