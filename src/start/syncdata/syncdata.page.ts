import { NgTemplateOutlet } from '@angular/common';
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { grouped } from '../../platform/money';
import { BarComponent } from '../../shared/bar/bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { Pickers } from '../../shared/picker/pickers.service';
import { countWaiting, MasterRow, OfflineService } from '../../session/offline/offline.service';
import { QueueKey } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { Mark, MarkComponent } from './mark.component';
import { entryMark, queueTables } from './queue-lines';
import { UploadButton, uploadButtons } from './upload-buttons';

/** Where a user gets the device ready for work without a network, and sends what such work left. */
@Component({
  selector: 'app-syncdata',
  templateUrl: './syncdata.page.html',
  styleUrl: './syncdata.page.scss',
  imports: [
    BarComponent,
    IconComponent,
    IonContent,
    IonFooter,
    MarkComponent,
    NetworkBannerComponent,
    NgTemplateOutlet,
  ],
})
export class SyncdataPage implements ViewWillEnter {
  protected readonly user = inject(UserService);
  protected readonly offservice = inject(OfflineService);
  private readonly pickers = inject(Pickers);
  protected readonly queueTables = queueTables;
  protected readonly entryMark = entryMark;
  protected readonly grouped = grouped;

  constructor() {
    this.offservice.changeLocalPartyStorageData.pipe(takeUntilDestroyed()).subscribe(() => this.storedata());
  }

  async ionViewWillEnter(): Promise<void> {
    await this.offservice.load();
  }

  protected get queues(): OfflineService['sync']['queues'] {
    return this.offservice.sync.queues;
  }

  protected get sync_list(): MasterRow[] {
    return this.offservice.sync.masters.filter(({ orders }) => !orders || this.user.sale_order === 'Y');
  }

  protected masterMark({ status, calling }: MasterRow): Mark {
    if (status) return 'done';
    return calling === 'NO' ? 'loading' : calling && 'warning';
  }

  protected get isSyncing(): boolean {
    return this.sync_list.some(({ calling }) => calling === 'NO');
  }

  protected get isWide(): boolean {
    return this.user.varplatform === 'core';
  }

  /** A check-out of a queued visit travels with the visit. */
  protected isSending(keys: QueueKey[]): boolean {
    const { stage } = this.offservice.sync;
    return keys.some(key => stage[key] === 'SENDING' || (key === 'CheckOutData' && stage.formData === 'SENDING'));
  }

  protected waitingIn = (keys: QueueKey[]): number =>
    keys.reduce((sum, key) => sum + countWaiting(key, this.queues[key]), 0);

  protected get uploads(): UploadButton[] {
    return uploadButtons.filter(({ orders }) => !orders || this.user.sale_order === 'Y');
  }

  protected get waits(): boolean {
    return this.uploads.some(({ keys }) => this.waitingIn(keys));
  }

  protected get hasEntries(): boolean {
    return Object.values(this.queues).some(({ length }) => length);
  }

  storedata(): void {
    for (const row of this.sync_list) void this.offservice.download(row);
  }

  /** A queue that is under way is not sent again. */
  protected send({ start }: UploadButton): void {
    start(this.offservice);
  }

  /** Opens a stored list for reading. */
  async showinfo({ view }: MasterRow): Promise<void> {
    if (view !== undefined) await this.pickers.stored(view);
  }
}
