import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { pairs } from '../../../platform/form';
import { StatusReply, VisitRow } from '../../../session/rows';
import { BusyDirective } from '../../controls/busy.directive';
import { FieldComponent } from '../../controls/field.component';
import { Pickers } from '../../picker/pickers.service';
import { refuse } from '../../form/refuse';
import { Panel } from '../panel';
import { PickFieldComponent } from '../sheet/pick-field.component';

/** Assigns a party to a location that was received by WhatsApp. */
@Component({
  selector: 'app-whatsapp-panel',
  template: `
    <form (ngSubmit)="update_wa_party()">
      <h2>Add Party</h2>
      <app-pick-field
        name="party"
        label="Party Name"
        icon="business-outline"
        [pickOnly]="true"
        [(value)]="party"
        (pick)="fetch_party()"
      />
      <label appField="Remarks" icon="document-text-outline" class="text">
        <textarea name="remarks" rows="3" autocapitalize="characters" [(ngModel)]="remarks"></textarea>
      </label>
      <button class="main-action" [appBusy]="busy">Save</button>
    </form>
  `,
  imports: [BusyDirective, FieldComponent, FormsModule, PickFieldComponent],
})
export class WhatsappComponent extends Panel<VisitRow> {
  private readonly pickers = inject(Pickers);
  /** The opener's own row, not a copy, so that its list shows the changes. */
  private readonly row = this.user.wa_social_data;
  protected party = '';
  protected remarks = '';

  protected async fetch_party(): Promise<void> {
    // Closes this panel first, or the form for a new party would open below it.
    const mayLeave = (): boolean => {
      this.close();
      return true;
    };
    const picked = await this.pickers.party({ mayLeave });
    this.user.partytype = 'WHATSAPP_INFO';
    if (picked) this.party = picked.party ?? '';
  }

  protected async update_wa_party(): Promise<void> {
    const { party, remarks, row } = this;
    if (!party) return refuse(this.user, ['party', 'Party is missing.']);
    if (!remarks) return refuse(this.user, ['remarks', 'Remark is missing.']);
    const tag = pairs({ party, remarks, data: JSON.stringify(row) });
    const answer = await this.send(this.user.p_service<StatusReply>('save_social_party.php', tag));
    if (!answer?.STATUS) return;
    if (answer.STATUS === 'success') return this.close(Object.assign(row, { PARTY: party, REMARKS: remarks }));
    this.user.showtoast(answer.MESSAGE ?? '');
    this.close();
  }
}
