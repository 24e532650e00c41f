import { Component, DestroyRef, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { firstValueFrom, map } from 'rxjs';
import { Fields, filled, pairs, stamp } from '../../platform/form';
import { ItemMaster } from '../../session/item-master';
import type { HsnRow, ItemRow, ProductDetailRow, StatusReply } from '../../session/rows';
import { SaveKey } from '../../session/save-key';
import { UserService } from '../../session/user/user.service';
import { ByHandDirective } from '../../shared/form/by-hand.directive';
import { formParts } from '../../shared/form/form-parts';
import { agreesToLeave, MayBeLeft } from '../../shared/form/leaving';
import { BarComponent } from '../../shared/bar/bar.component';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { Pickers } from '../../shared/picker/pickers.service';
import { forgive, refuse } from '../../shared/form/refuse';
import { isGone, UnsavedForm } from '../../shared/form/unsaved-form';
import { answerOf } from '../../shared/request/answer';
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

type Choices = Partial<Record<'GRP' | 'CTG' | 'UNITS', ProductDetailRow[]> & { HSN: HsnRow[] }>;

/** The lists that the user picks from, by their picker's mode. */
const lists = {
  GROUP: { list: 'GRP', LABEL: 'Select Group', field: 'grp' },
  CTG: { list: 'CTG', LABEL: 'Select Category', field: 'ctg' },
  UNIT: { list: 'UNITS', LABEL: 'Select Unit', field: 'units' },
  HSN: { list: 'HSN', LABEL: 'Select HSN', field: 'hsn' },
} as const;

/** Creates and changes the items that are sold in orders and bills. */
@Component({
  selector: 'app-productmaster',
  templateUrl: './productmaster.page.html',
  styleUrl: './productmaster.page.scss',
  imports: [formParts, BarComponent, BottomBarComponent, ByHandDirective, IonContent, ProductPhotosComponent],
  providers: [UnsavedForm],
})
export class ProductmasterPage {
  protected readonly user = inject(UserService);
  private readonly master = inject(ItemMaster);
  private readonly pickers = inject(Pickers);
  private readonly unsaved = inject(UnsavedForm);
  private readonly page = inject(DestroyRef);

  protected readonly allowed = this.user.agent_dealer === 'ADMIN';
  protected form = emptyProduct();
  /** The item that is being changed; undefined while a new one is entered. */
  protected item?: ItemRow;
  protected saving = false;
  private choices?: Choices;
  private readonly key = new SaveKey();

  constructor() {
    this.begin(emptyProduct());
    if (!this.allowed) return;
    void this.loadMaster();
    void this.loadChoices();
  }

  /** Loads the products, which some editions don't do at the login. */
  private readonly loadMaster = async (): Promise<void> => {
    if (this.master.items.length || (await this.reload(this.loadMaster))) this.propose(true);
  };

  /** Returns whether the product master is known now. An empty one is, too: the server then reports an error. */
  private async reload(again?: () => unknown): Promise<boolean> {
    const answer = await answerOf(this.user, this.master.load(), again);
    return Array.isArray(answer) || answer?.MESSAGE === 'Error 404:no data found';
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

  /** Proposes the next free code, and at first also uses it as the alternative code. */
  private propose(withAltcode: boolean): void {
    if (this.item) return;
    const code = nextCode(this.master.items);
    const proposesBoth = withAltcode && !this.form.altcode;
    this.unsaved.fill(this.form, proposesBoth ? { code, altcode: String(code) } : { code });
  }

  /** These scripts expect only the connection before their own fields, and none of the other common parameters. */
  private ask<T>(script: string, fields: Fields = {}, end = '') {
    const { varCstr, varCusr, varUrl } = this.user;
    const who = pairs({ CNSTR: varCstr, USR: varCusr, IMGPATH: '', bgrp: '' }) + stamp();
    return this.user.servicecall<T>(who + filled(fields) + end, varUrl + script);
  }

  private readonly loadChoices = async (): Promise<void> => {
    const request = this.ask<Choices | null>('products_list.php').pipe(map(lists => lists ?? {}));
    this.choices = (await answerOf(this.user, request, this.loadChoices)) ?? this.choices;
    if (!this.choices) return;
    const { GRP, CTG, UNITS, HSN } = this.choices;
    const [grp_list, ctg_list, unit_list, hsn_list] = [GRP ?? [], CTG ?? [], UNITS ?? [], HSN ?? []];
    Object.assign(this.user, { grp_list, ctg_list, unit_list, hsn_list });
  };

  // Filling in the item

  protected async pick(type: keyof typeof lists): Promise<void> {
    const { list, LABEL, field } = lists[type];
    if (!this.choices) await this.loadChoices();
    // The user has left the page, and the list would cover the next one.
    if (!this.choices || this.page.destroyed) return;
    const rows = this.choices[list] ?? [];
    const picked = await this.pickers.row<ProductDetailRow & HsnRow>(type, rows, { LABEL });
    if (picked) this.form[field] = (type === 'HSN' ? picked.HSNTRSNO : picked.DETAIL) ?? '';
  }

  protected async modify(): Promise<void> {
    if (!this.master.items.length) await this.loadMaster();
    if (this.page.destroyed) return;
    const picked = await this.pickers.row<ItemRow>('MODIFY PRODUCT', this.master.items, { LABEL: 'Select Product' });
    if (!picked || !(await agreesToLeave(this.user, this.mayBeLeft()))) return;
    forgive();
    this.begin(productOf(picked), picked);
  }

  /** Stores the address of the item's first photo in its row. The addresses of the others are derived from it. */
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
    const loading = await user.showLoading();
    const mayWrite = !item || (await this.catchUp(item));
    const answer = mayWrite ? await this.send() : undefined;
    await user.dismiss(loading);
    this.saving = false;
    if (!mayWrite) return;
    if (answer?.STATUS !== 'success') return this.refused(answer);
    // The server has stored the item, so it doesn't matter if the device's storage is full.
    await this.keep(answer.DATA?.[0]).catch(() => undefined);
    // Shown only after the item is stored on the device, since the user may restart the app as soon as they read this.
    user.showtoast('Saved successfully');
    this.begin(emptyProduct());
    this.propose(false);
  }

  /** Loads the item again before it is saved: its price may have changed meanwhile, even by a sale. */
  private catchUp({ CODE }: ItemRow): Promise<boolean> {
    const items = this.master.load().then(answer => (Array.isArray(answer) ? answer : Promise.reject(new Error())));
    const read = (rows: ItemRow[]) => {
      const stored = rows.find(row => row.CODE === CODE);
      return stored ? productOf(stored) : isGone;
    };
    return this.unsaved.catchUp(this.user, this.form, { request: items, again: () => this.save(), read });
  }

  private send() {
    const { form, item, user } = this;
    const fields = { mode: item ? 'OLD' : 'NEW', data: JSON.stringify(recordOf(form, user.varUsr)) };
    const key = this.key.pairFor(form.code);
    const request = this.ask<(StatusReply & { DATA?: ItemRow[] }) | null>('products_save.php', fields, key);
    return firstValueFrom(request).catch(() => undefined);
  }

  private async refused(answer: StatusReply | null | undefined): Promise<void> {
    if (!answer) return refuse(this.user, ['', 'Unable to save data']);
    await this.user.showAlert('Error', answer.MESSAGE ?? '');
    // A colleague may have used this code meanwhile, so the next free one is proposed.
    if (this.item || !(await this.reload())) return;
    const { code, altcode } = this.form;
    this.propose(false);
    if (altcode === String(code)) this.form.altcode = String(this.form.code);
  }

  private async keep(made?: ItemRow): Promise<void> {
    if (this.item) await this.master.change(isItem(this.form), columnsOf(this.form));
    else if (made && this.master.items.length) await this.master.add(made);
    // If the product master isn't loaded yet, the new item alone would pass for all of it.
    else await this.reload();
  }
}
