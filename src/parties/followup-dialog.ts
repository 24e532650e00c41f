import { Directive, inject, Input } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { GentblRow, VisitListsReply, VisitRow } from '../session/rows';
import { UserService } from '../session/user/user.service';
import { answerOf } from '../shared/request/answer';
import { Overlays } from '../shared/picker/overlays.service';
import { Pickers } from '../shared/picker/pickers.service';

/** What the two follow-up forms have in common. They open over a row; by their address they stand empty. */
@Directive()
export abstract class FollowupDialog {
  protected readonly user = inject(UserService);
  protected readonly overlays = inject(Overlays);
  protected readonly pickers = inject(Pickers);
  private readonly overlay = inject(IonModalToken, { optional: true });

  /** The follow-up, task or complaint that the form goes on with. */
  @Input() list?: VisitRow;

  protected followdt = '';
  protected action = '';
  protected followList: GentblRow[] = [];
  protected disable_save = false;

  protected async dismissnow(result: unknown = 'CLOSE'): Promise<void> {
    if (this.overlay) return void this.overlay.dismiss(result);
    if (!(await this.user.navCtrl.pop())) await this.user.navCtrl.navigateRoot('/followup');
  }

  protected async askLists(again: () => unknown): Promise<VisitListsReply> {
    const lists = (await answerOf(this.user, this.user.get_Gentvlvstlist(), again)) ?? {};
    if (lists.FOLLOWUP?.length && this.user.shwfollowdt === 'Y') {
      this.followList = lists.FOLLOWUP.filter(({ PRODISC }) => PRODISC == null);
    }
    return lists;
  }

  protected async openCalendar(): Promise<void> {
    const option = { from: this.user.startdate, to: this.user.enddate, value: this.followdt };
    const day = await this.overlays.modal<string>('calendar', { option });
    if (day) this.followdt = day;
  }

  /** A company without a list of actions has them typed. */
  protected async callFlwAct(): Promise<GentblRow | undefined> {
    if (!this.followList.length) return undefined;
    const picked = await this.pickers.value('FOLLOWLIST', this.followList);
    if (picked) this.action = picked.NAME ?? '';
    return picked;
  }
}
