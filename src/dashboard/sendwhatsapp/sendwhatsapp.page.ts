import { Component, DestroyRef, inject, OnInit } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { filled } from '../../platform/form';
import { PartyMaster } from '../../session/party-master';
import { AnyRow, ItemRow, StatusReply } from '../../session/rows';
import { MessageGroup } from '../../session/rows/dashboard';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/request/answer';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { MayBeLeft } from '../../shared/form/leaving';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { bringParties } from '../../shared/party/find-party';
import { Pickers } from '../../shared/picker/pickers.service';
import { Campaign } from './campaign';

/** Sends an item's picture and a message to the parties of a group. */
@Component({
  selector: 'app-sendwhatsapp',
  templateUrl: './sendwhatsapp.page.html',
  styleUrl: './sendwhatsapp.page.scss',
  imports: [
    BottomBarComponent,
    FieldComponent,
    FormsModule,
    IconButtonComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonToolbar,
    NetworkBannerComponent,
  ],
})
export class SendwhatsappPage implements OnInit {
  protected readonly user = inject(UserService);
  protected readonly campaign = inject(Campaign);
  private readonly parties = inject(PartyMaster);
  private readonly pickers = inject(Pickers);
  /** Checked before a picker opens, since its list may arrive after the user has left the page. */
  private readonly life = inject(DestroyRef);

  private groups?: MessageGroup[];
  private items?: ItemRow[];
  protected startsno = '';
  protected endsno = '';

  ngOnInit(): void {
    this.campaign.open();
    this.life.onDestroy(() => this.campaign.close());
    void this.listPgrp();
    void this.itemList();
  }

  mayBeLeft = (): MayBeLeft => this.campaign.mayBeLeft;

  private readonly listPgrp = async (): Promise<void> => {
    const request = this.user.p_service<{ pgrp?: MessageGroup[] }>('pgrp_list.php', filled({ MODE: 'LIST' }));
    this.groups = (await answerOf(this.user, request, this.listPgrp))?.pgrp ?? this.groups;
  };

  private readonly loadParties = (): Promise<void> => bringParties(this.user, this.loadParties);

  private readonly itemList = async (): Promise<void> => {
    const text = filled({ MODE: 'LIST' });
    const request = this.user.p_service<StatusReply & { DATA?: ItemRow[] }>('saveProduct.php', text);
    const answer = await answerOf(this.user, request, this.itemList);
    if (answer?.STATUS === 'success') this.items = answer.DATA ?? [];
    else if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? '');
  };

  protected async callItemList(): Promise<void> {
    if (!this.items) await this.itemList();
    if (this.life.destroyed) return;
    const picked = this.items && (await this.pickers.row<ItemRow>('ITEMLIST', this.items));
    if (!picked) return;
    this.campaign.itemname = picked.NAME ?? '';
    this.campaign.send_path = picked.IMGPATH ?? '';
  }

  protected async callGrpList(): Promise<void> {
    if (!this.groups) await this.listPgrp();
    await this.loadParties();
    // Without the party list, every group would seem empty.
    if (!this.groups || !(await this.user.storage.has('PARTYLIST')) || this.life.destroyed) return;
    const picked = await this.pickers.row<MessageGroup>('PGRP', this.groups as unknown as AnyRow[]);
    if (picked) this.campaign.showGroup(picked, (await this.parties.read()).rows);
  }

  protected async shwImage(): Promise<void> {
    await this.pickers.picture('SHOWIMAGE', this.campaign.send_path);
  }

  protected async uploadImg(): Promise<void> {
    if (await this.pickers.make('UPLOADIMG')) await this.itemList();
  }

  protected get allChosen(): boolean {
    return this.campaign.rows.length > 0 && this.campaign.rows.every(({ SNDCHK }) => SNDCHK);
  }
}
