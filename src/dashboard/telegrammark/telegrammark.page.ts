import { Component, inject, OnInit } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { filled } from '../../platform/form';
import { StatusReply } from '../../session/rows';
import { TelegramGroup } from '../../session/rows/dashboard';
import { UserService } from '../../session/user/user.service';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { BarComponent } from '../../shared/bar/bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';

/** Whose work each leader hears of by messenger. */
@Component({
  selector: 'app-telegrammark',
  templateUrl: './telegrammark.page.html',
  styleUrl: './telegrammark.page.scss',
  imports: [BarComponent, FormsModule, IconButtonComponent, IconComponent, IonContent, NetworkBannerComponent],
})
export class TelegrammarkPage implements OnInit {
  private readonly user = inject(UserService);
  protected telegram_usr: TelegramGroup[] = [];
  protected loaded = false;
  protected busy = false;

  ngOnInit(): void {
    void this.gettelegram_user();
  }

  private readonly gettelegram_user = async (): Promise<void> => {
    const answer = await answerOf(this.user, this.user.marktelegram(filled({ mode: 'VIEW' })), this.gettelegram_user);
    this.loaded ||= !!answer;
    if (answer?.DATA?.length) this.telegram_usr = answer.DATA as unknown as TelegramGroup[];
  };

  protected marked({ USER_S }: TelegramGroup): number {
    return USER_S.filter(({ STATUSTF }) => STATUSTF).length;
  }

  protected readonly save = async (): Promise<void> => {
    if (this.busy) return;
    this.busy = true;
    const request = this.user.save_telegram_notify(filled({ DATA: JSON.stringify(this.telegram_usr) }));
    const answer = (await answerToSave(this.user, request, this.save)) as StatusReply | undefined;
    this.busy = false;
    if (answer) this.user.showtoast(answer.STATUS === 'error' ? (answer.MESSAGE ?? '') : 'Saved Successfully.');
  };
}
