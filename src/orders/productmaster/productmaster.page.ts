import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { firstValueFrom } from 'rxjs';
import { Fields, filled, pairs, stamp } from '../../platform/form';
import { ItemMaster } from '../../session/item-master';
import type { AnyRow, ItemRow, StatusReply } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { MayBeLeft } from '../../shared/form/leaving';
import { BarComponent } from '../../shared/bar/bar.component';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { Pickers } from '../../shared/picker/pickers.service';
import { forgive, refuse } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import {
  columnsOf,
  emptyProduct,
  firstPhoto,
  isItem,
  nextCode,
  ProductForm,
  productOf,
  recordOf,
  refusal,
} from './product';
import { ProductPhotosComponent, StoredPhoto } from './product-photos.component';

type Choices = Partial<Record<'GRP' | 'CTG' | 'UNITS' | 'HSN', AnyRow[]>>;

/** Makes the items that orders and bills sell, and changes them. */
@Component({
  selector: 'app-productmaster',
  templateUrl: './productmaster.page.html',
  styleUrl: './productmaster.page.scss',
  imports: [formParts, BarComponent, BottomBarComponent, IonContent, ProductPhotosComponent],
  providers: [UnsavedForm],
})
export class ProductmasterPage {
  protected readonly user = inject(UserService);
  private readonly master = inject(ItemMaster);
  private readonly pickers = inject(Pickers);
  private readonly unsaved = inject(UnsavedForm);

  protected readonly allowed = this.user.agent_dealer === 'ADMIN';
  protected form = emptyProduct();
  /** The item that is changed; none while a new one is entered. */
  protected item?: ItemRow;
  protected saving = false;
  private readonly key = new SaveKey();

  constructor() {
    if (!this.allowed) return;
    this.begin(emptyProduct());
    void this.start();
    this.loadChoices();
  }

  private async start(): Promise<void> {
    if (this.master.items.length || (await this.reload())) this.propose(true);
  }

  /** Tells whether the master is known now; one that has no items is. */
  private async reload(): Promise<boolean> {
    try {
      const refused = await this.master.load();
      return !refused || refused.MESSAGE === 'Error 404:no data found';
    } catch {
      return false;
    }
  }

  private begin(form: ProductForm, item?: ItemRow): void {
    this.form = form;
    this.item = item;
    this.unsaved.begin(form);
    this.key.renew();
  }

  mayBeLeft(): MayBeLeft {
    return this.unsaved.mayBeLeft(this.form, this.saving);
  }

  /** The next free code; at first it is the alternative code as well. */
  private propose(withAltcode: boolean): void {
    if (this.item) return;
    const code = nextCode(this.master.items);
    const proposesBoth = withAltcode && !this.form.altcode;
    this.unsaved.fill(this.form, proposesBoth ? { code, altcode: String(code) } : { code });
  }

  /** These scripts take the connection alone before their own values. */
  private ask<T>(script: string, fields: Fields = {}, end = '') {
    const { varCstr, varCusr, varUrl } = this.user;
    const who = pairs({ CNSTR: varCstr, USR: varCusr, IMGPATH: '', bgrp: '' }) + stamp();
    return this.user.servicecall<T>(who + filled(fields) + end, varUrl + script);
  }

  private loadChoices(): void {
    this.ask<Choices | null>('products_list.php').subscribe({
      next: answer => {
        const { user } = this;
        const { GRP = [], CTG = [], UNITS = [], HSN = [] } = answer ?? {};
        user.grp_list = GRP;
        user.ctg_list = CTG;
        user.unit_list = UNITS;
        user.hsn_list = HSN;
      },
      error: () => undefined,
    });
  }

  // Filling in the item

  protected async pick(type: 'GROUP' | 'CTG' | 'UNIT' | 'HSN'): Promise<void> {
    const { user, form } = this;
    const { rows, LABEL, field } = {
      GROUP: { rows: user.grp_list, LABEL: 'Select Group', field: 'grp' as const },
      CTG: { rows: user.ctg_list, LABEL: 'Select Category', field: 'ctg' as const },
      UNIT: { rows: user.unit_list, LABEL: 'Select Unit', field: 'units' as const },
      HSN: { rows: user.hsn_list, LABEL: 'Select HSN', field: 'hsn' as const },
    }[type];
    const picked = await this.pickers.row<{ DETAIL?: string; HSNTRSNO?: string }>(type, rows, { LABEL });
    if (picked) form[field] = (type === 'HSN' ? picked.HSNTRSNO : picked.DETAIL) ?? '';
  }

  protected async modify(): Promise<void> {
    const picked = await this.pickers.row<ItemRow>('MODIFY PRODUCT', this.master.items, { LABEL: 'Select Product' });
    if (!picked) return;
    forgive();
    this.begin(productOf(picked), picked);
  }

  /** The item's row names its first photo, from which the others follow. */
  protected async keepPhoto({ code, path, slot }: StoredPhoto): Promise<void> {
    const NAR = firstPhoto(path, slot);
    if (this.item?.CODE === code) this.item = { ...this.item, NAR };
    await this.master.change(({ CODE }) => CODE === code, { NAR });
  }

  // Saving

  protected async save(): Promise<void> {
    const { user, form, item } = this;
    if (this.saving) return;
    if (Number(form.code) < 0) return void user.showAlert('Error', 'Code value should not be negative');
    const refused = refusal(form);
    if (refused) return refuse(user, refused);
    this.saving = true;
    await user.showLoading();
    const fields = { mode: item ? 'OLD' : 'NEW', data: JSON.stringify(recordOf(form, user.varUsr)) };
    const request = this.ask<(StatusReply & { DATA?: ItemRow[] }) | null>('products_save.php', fields, this.key.pair);
    const answer = await firstValueFrom(request).catch(() => undefined);
    await user.dismiss();
    this.saving = false;
    if (answer?.STATUS !== 'success') return this.refused(answer);
    user.showtoast('Saved successfully');
    await this.keep(answer.DATA?.[0]);
    this.begin(emptyProduct());
    this.propose(false);
  }

  private async refused(answer: StatusReply | null | undefined): Promise<void> {
    if (!answer) return this.user.showtoast('Unable to save data');
    await this.user.showAlert('Error', answer.MESSAGE ?? '');
    // A colleague may have taken the code.
    if (this.item || !(await this.reload())) return;
    const { code, altcode } = this.form;
    this.propose(false);
    if (altcode === String(code)) this.form.altcode = String(this.form.code);
  }

  private async keep(made?: ItemRow): Promise<void> {
    if (this.item) await this.master.change(isItem(this.form), columnsOf(this.form));
    else if (made && this.master.items.length) await this.master.add(made);
    // One item alone would stand for a whole master that couldn't be loaded.
    else await this.reload();
  }
}
