import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { inTurn } from './queues';
import { ItemRow, StatusReply } from './rows';
import { AppStorage } from './storage';
import { UserService } from './user/user.service';

/** The product master, in memory for the pages and stored for the next start. Both are always changed together. */
@Injectable({ providedIn: 'root' })
export class ItemMaster {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);

  get items(): ItemRow[] {
    return this.user.allItemsList;
  }

  /**
   * Loads the items into memory, from the storage or else from the server. Offline mode has its own stored list, which
   * is updated when bills are uploaded.
   */
  async read(): Promise<ItemRow[] | StatusReply> {
    const isLive = this.user.live_offline === 'LIVE';
    if (isLive && this.items.length) return this.items;
    const stored = await this.storage.get<ItemRow[]>(isLive ? 'productinfo' : 'PRODUCTLIST');
    // An empty list is always requested again, because the company may have added its first products.
    if (!stored?.length) return this.load();
    return (this.user.allItemsList = stored);
  }

  /** Downloads all items. Returns the server's message if it sends no list, and rejects if the request fails. */
  async load(): Promise<ItemRow[] | StatusReply> {
    const owner = this.user.varCusr;
    const items = await firstValueFrom(this.user.k_item('', '', ''));
    // The user may have switched to another company during the request, which has other items.
    if (!Array.isArray(items) || owner !== this.user.varCusr) return items;
    this.user.allItemsList = items;
    await inTurn(() => this.storage.set('productinfo', items));
    return items;
  }

  add(item: ItemRow): Promise<void> {
    return this.update(items => [...items, item]);
  }

  /** Sets `columns` on the items for which `isMeant` returns true. */
  change(isMeant: (item: ItemRow) => boolean, columns: ItemRow): Promise<void> {
    return this.changeEach(item => (isMeant(item) ? columns : undefined));
  }

  /** Sets on each item the columns that `columnsOf` returns for it, with one write to the storage for all. */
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
      // An added item must not become the only one of a new list: that would pass for the whole master.
      if (stored.length) await this.storage.set('productinfo', change(stored));
    });
  }
}
