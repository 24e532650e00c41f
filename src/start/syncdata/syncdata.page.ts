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
import type { QueueEntry } from '../../session/offline/entries';
import { countWaiting, MasterRow, OfflineService } from '../../session/offline/offline.service';
import { isFor } from '../../session/offline/uploads';
import { QueueKey } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { Mark, MarkComponent } from './mark.component';
import { entryMark, queueTables } from './queue-lines';
import { UploadButton, uploadButtons } from './upload-buttons';

/** Lets the user prepare the device for work without a network, and upload what was recorded there. */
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
    this.offservice.changeLocalPartyStorageData.pipe(takeUntilDestroyed()).subscribe(() => void this.storedata());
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

  /** A check-out of a queued visit is uploaded together with the visit. */
  protected isSending(keys: QueueKey[]): boolean {
    const { stage } = this.offservice.sync;
    return keys.some(key => stage[key] === 'SENDING' || (key === 'CheckOutData' && stage.formData === 'SENDING'));
  }

  /** The reason why an entry is still in the queue. */
  protected reasonOf(row: QueueEntry): string | undefined {
    const refused = this.queues.partyFormData.filter(({ STATUS }) => STATUS === 'ERROR');
    const waits = !refused.includes(row) && isFor(row, refused);
    return waits ? 'Waits for its party, which was refused.' : row.MESSAGE;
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

  async storedata(): Promise<void> {
    await this.offservice.catchUp();
    for (const row of this.sync_list) void this.offservice.download(row);
  }

  /** Uploads the queues of a button. A queue that is already being sent isn't sent again. */
  protected async send({ start }: UploadButton): Promise<void> {
    await this.offservice.catchUp();
    start(this.offservice);
  }

  /** Opens a stored list for reading. */
  async showinfo({ view }: MasterRow): Promise<void> {
    if (view !== undefined) await this.pickers.stored(view);
  }
}
