import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input, OnInit, output } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { firstValueFrom } from 'rxjs';
import { pairs } from '../../platform/form';
import { StatusReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { noPicture } from '../../shared/photo/user-picture';
import { ChatMessageRow, ReadStatusRow } from '../records';
import { excerpt } from '../thread';
import { MarkupDirective } from '../thread/markup.directive';

/** Lists the users who have seen a message, and those who haven't. */
@Component({
  selector: 'app-seen-by',
  templateUrl: './seen-by.component.html',
  styleUrl: './seen-by.component.scss',
  imports: [IconButtonComponent, IconComponent, IonSpinner, MarkupDirective, NgTemplateOutlet],
})
export class SeenByComponent implements OnInit {
  readonly message = input.required<ChatMessageRow>();
  /** Undefined if the page shows no pictures. */
  readonly pictures = input<Map<string, string>>();
  readonly canReply = input(false);
  readonly closed = output();
  readonly replied = output();

  private readonly user = inject(UserService);
  protected readonly noPicture = noPicture;
  protected desc = '';
  protected spin = false;
  protected sh_read_list: ReadStatusRow[] = [];
  protected not_read_list: ReadStatusRow[] = [];

  ngOnInit(): void {
    this.desc = excerpt(this.message().REMARK, 50);
    void this.get_read_status();
  }

  async get_read_status(): Promise<void> {
    const { CALLNO: callno, SNO: tag_sno } = this.message();
    this.spin = true;
    try {
      const asked = pairs({ type: 'READSTATUS', callno, tag_sno });
      const request = this.user.p_service<StatusReply & { DATA?: ReadStatusRow[] }>('read_status.php', asked);
      const { STATUS, DATA, MESSAGE } = await firstValueFrom(request);
      if (STATUS === 'success' && Array.isArray(DATA)) this.show(DATA);
      else this.user.showtoast(MESSAGE ?? '');
    } catch {
      this.user.showtoast('Unable to save data');
    }
    this.spin = false;
  }

  private show(rows: ReadStatusRow[]): void {
    this.sh_read_list = rows.filter(({ READBY_STATUS }) => READBY_STATUS === 'Y');
    this.not_read_list = rows.filter(({ READBY_STATUS }) => READBY_STATUS === 'N');
  }
}
