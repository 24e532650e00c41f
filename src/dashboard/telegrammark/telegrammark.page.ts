import { Component, inject, OnInit } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { filled } from '../../platform/form';
import { StatusReply } from '../../session/rows';
import { TelegramGroup } from '../../session/rows/dashboard';
import { UserService } from '../../session/user/user.service';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { MayBeLeft } from '../../shared/form/leaving';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { BarComponent } from '../../shared/bar/bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';

type Ticks = Record<string, boolean>;
const nameOf = ({ SUB }: TelegramGroup, USR: string): string => `${SUB}/${USR}`;
const ticksOf = (groups: TelegramGroup[]): Ticks =>
  Object.fromEntries(groups.flatMap(group => group.USER_S.map(({ USR, STATUSTF }) => [nameOf(group, USR), STATUSTF])));

/** Lets administrators choose whose visits each leader is notified of by Telegram. */
@Component({
  selector: 'app-telegrammark',
  templateUrl: './telegrammark.page.html',
  styleUrl: './telegrammark.page.scss',
  imports: [BarComponent, FormsModule, IconButtonComponent, IconComponent, IonContent, NetworkBannerComponent],
  providers: [UnsavedForm],
})
export class TelegrammarkPage implements OnInit {
  private readonly user = inject(UserService);
  private readonly unsaved = inject(UnsavedForm);
  protected telegram_usr: TelegramGroup[] = [];
  protected loaded = false;
  protected busy = false;

  ngOnInit(): void {
    void this.gettelegram_user();
  }

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(ticksOf(this.telegram_usr), this.busy);
  }

  private list() {
    return this.user.marktelegram(filled({ mode: 'VIEW' }));
  }

  private readonly gettelegram_user = async (): Promise<void> => {
    const answer = await answerOf(this.user, this.list(), this.gettelegram_user);
    this.loaded ||= !!answer;
    this.telegram_usr = answer?.DATA ?? [];
    this.unsaved.begin(ticksOf(this.telegram_usr));
  };

  protected marked({ USER_S }: TelegramGroup): number {
    return USER_S.filter(({ STATUSTF }) => STATUSTF).length;
  }

  protected readonly save = async (): Promise<void> => {
    if (this.busy) return;
    this.busy = true;
    const sent = (await this.catchUp()) && ticksOf(this.telegram_usr);
    const answer = sent && (await this.send());
    this.busy = false;
    if (!answer) return;
    if (answer.STATUS === 'error') return this.user.showtoast(answer.MESSAGE ?? '');
    this.unsaved.begin(sent);
    this.user.showtoast('Saved Successfully.');
  };

  /** A save sends the whole list, so this first adds the marks that others have set meanwhile. */
  private async catchUp(): Promise<boolean> {
    const ticks = ticksOf(this.telegram_usr);
    let groups: TelegramGroup[] = [];
    const isFresh = await this.unsaved.catchUp(this.user, ticks, {
      request: this.list(),
      again: this.save,
      read: ({ DATA }) => {
        // The user may have ticked more names while the list was being loaded. They are saved, too.
        Object.assign(ticks, ticksOf(this.telegram_usr));
        return ticksOf((groups = DATA ?? []));
      },
    });
    if (!isFresh) return false;
    const opened = this.telegram_usr.filter(({ expandable }) => expandable).map(({ SUB }) => SUB);
    this.telegram_usr = groups.map(group => ({
      ...group,
      expandable: opened.includes(group.SUB),
      USER_S: group.USER_S.map(({ USR }) => ({ USR, STATUSTF: ticks[nameOf(group, USR)] })),
    }));
    return true;
  }

  private send(): Promise<StatusReply | undefined> {
    const request = this.user.save_telegram_notify(filled({ DATA: JSON.stringify(this.telegram_usr) }));
    return answerToSave(this.user, request, this.save);
  }
}
