import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { inTurn } from './queues';
import { ItemRow, StatusReply } from './rows';
import { AppStorage } from './storage';
import { UserService } from './user/user.service';

/** The product master: in memory for the pages, and stored for the next start. Both change together. */
@Injectable({ providedIn: 'root' })
export class ItemMaster {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);

  get items(): ItemRow[] {
    return this.user.allItemsList;
  }

  /**
   * Brings the items into memory: those of the device, else those of the service. Who works without a network has a list
   * of his own, which his uploads change.
   */
  async read(): Promise<ItemRow[] | StatusReply> {
    const isLive = this.user.live_offline === 'LIVE';
    if (isLive && this.items.length) return this.items;
    const stored = await this.storage.get<ItemRow[]>(isLive ? 'productinfo' : 'PRODUCTLIST');
    // The company may have its first ones since.
    if (!stored?.length) return this.load();
    return (this.user.allItemsList = stored);
  }

  /** Asks the service for all items, and hands back what it says; a failed request rejects. */
  async load(): Promise<ItemRow[] | StatusReply> {
    const owner = this.user.varCusr;
    const items = await firstValueFrom(this.user.k_item('', '', ''));
    // Whoever works for another company by now has other items.
    if (!Array.isArray(items) || owner !== this.user.varCusr) return items;
    this.user.allItemsList = items;
    await inTurn(() => this.storage.set('productinfo', items));
    return items;
  }

  add(item: ItemRow): Promise<void> {
    return this.update(items => [...items, item]);
  }

  /** Writes columns into the items that the test finds. */
  change(isMeant: (item: ItemRow) => boolean, columns: ItemRow): Promise<void> {
    return this.changeEach(item => (isMeant(item) ? columns : undefined));
  }

  /** Writes into each item the columns that the function has for it, all in one go. */
  changeEach(columnsOf: (item: ItemRow) => ItemRow | undefined): Promise<void> {
    return this.update(items =>
      items.map(item => {
        const columns = columnsOf(item);
        return columns ? { ...item, ...columns } : item;
      }),
    );
  }

  private update(change: (items: ItemRow[]) => ItemRow[]): Promise<void> {
    this.user.allItemsList = change(this.items);
    return inTurn(async () => {
      const stored = (await this.storage.get<ItemRow[]>('productinfo')) ?? [];
      // A device that holds none would take the one changed item for the whole master.
      if (stored.length) await this.storage.set('productinfo', change(stored));
    });
  }
}
