import { Component, DestroyRef, inject } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { filled } from '../../platform/form';
import { ItemMaster } from '../../session/item-master';
import { AnyRow, ItemRow, StatusReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { BarComponent } from '../../shared/bar/bar.component';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import {
  noPictureFolder,
  PictureFolder,
  pictureFolder,
  pictureName,
  storePicture,
} from '../../shared/photo/item-pictures';
import { Pickers } from '../../shared/picker/pickers.service';
import { MayBeLeft } from '../../shared/form/leaving';
import { forgive, refuse } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';

type Kind = 'PRD' | 'CTG';

/** Sets the picture of a product or a category: uploads the file first, then saves its address. */
@Component({
  selector: 'app-upldimg',
  templateUrl: './upldimg.page.html',
  styleUrl: './upldimg.page.scss',
  imports: [formParts, BarComponent, BottomBarComponent, IonContent],
  providers: [UnsavedForm],
})
export class UpldimgPage implements ViewWillEnter {
  protected readonly user = inject(UserService);
  private readonly items = inject(ItemMaster);
  private readonly pickers = inject(Pickers);
  private readonly unsaved = inject(UnsavedForm);
  /** Checked before a picker opens, since its list may arrive after the user has left the page. */
  private readonly life = inject(DestroyRef);

  protected readonly kinds: [Kind, string][] = [
    ['PRD', 'Product'],
    ['CTG', 'Category'],
  ];
  protected seltype: Kind = 'PRD';
  protected selitem = '';
  /** The code of the chosen product; "" for a category, or if no product is chosen. */
  private code = '';
  /** The picture's address, which Save stores. */
  protected img = '';
  protected rndmno = '';
  protected busy = false;
  private ctgData?: AnyRow[];
  private folder?: PictureFolder;

  ionViewWillEnter(): void {
    this.seltype = 'PRD';
    void this.gentblParam();
    void this.loadCategories();
    void this.loadProducts();
  }

  mayBeLeft(): MayBeLeft {
    const { selitem, img } = this;
    return this.unsaved.mayBeLeft({ selitem, img }, this.busy);
  }

  private readonly gentblParam = async (): Promise<void> => {
    this.folder = await pictureFolder(this.user, this.gentblParam);
  };

  private readonly loadCategories = async (): Promise<void> => {
    const answer = await answerOf(this.user, this.user.k_posmaster<AnyRow[] | StatusReply>(), this.loadCategories);
    if (Array.isArray(answer)) this.ctgData = answer;
    else if (answer?.STATUS) this.user.showtoast(answer.MESSAGE ?? '');
  };

  /** Some editions don't load the products at the login. A name that was typed before they arrive is looked up then. */
  private readonly loadProducts = async (): Promise<void> => {
    if (this.items.items.length || !(await answerOf(this.user, this.items.read(), this.loadProducts))) return;
    if (this.seltype === 'PRD' && !this.code) this.typed();
  };

  // Choosing

  protected async choose(kind: Kind): Promise<void> {
    if (kind === this.seltype) return;
    this.seltype = kind;
    await this.checkRadVal();
  }

  protected readonly checkRadVal = (): Promise<void> =>
    this.seltype === 'PRD' ? this.callProdList() : this.callCtgList();

  private async callProdList(): Promise<void> {
    if (!this.items.items.length && !(await answerOf(this.user, this.items.read(), this.checkRadVal))) return;
    if (this.life.destroyed) return;
    const picked = await this.pickers.row<ItemRow>('ITEMLIST', this.items.items);
    if (picked) this.begin(picked.NAME, picked.NAR, picked.CODE);
  }

  private async callCtgList(): Promise<void> {
    if (!this.ctgData) await this.loadCategories();
    if (!this.ctgData || this.life.destroyed) return;
    const picked = await this.pickers.row<{ CTG?: string; IMG?: string | null }>('CTGLIST', this.ctgData);
    if (picked) this.begin(picked.CTG, picked.IMG);
  }

  /** Looks up the typed name, since the picture must not be saved for the product that was picked before. */
  protected typed(): void {
    const name = this.selitem.trim();
    const item = this.seltype === 'PRD' ? this.items.items.find(({ NAME }) => NAME === name) : undefined;
    this.code = item?.CODE ?? '';
    this.img = item?.NAR ?? '';
  }

  private begin(name?: string | null, picture?: string | null, code?: string | null): void {
    this.selitem = name ?? '';
    this.code = code ?? '';
    this.show(picture ?? '');
    this.unsaved.begin({ selitem: this.selitem, img: this.img });
  }

  private show(picture: string): void {
    forgive();
    this.img = picture;
    // A new picture may have the same address as the old one, which the browser would show from its cache.
    this.rndmno = `?${Date.now()}`;
  }

  // Storing

  /** Whether the form still shows this entry. Another one must neither get its picture nor be cleared by its save. */
  private isChosen = (kind: Kind, name: string): boolean => this.seltype === kind && this.selitem === name;

  protected async upload(chooser: HTMLInputElement): Promise<void> {
    const file = chooser.files?.[0];
    if (!file || this.busy) return;
    const isNamed = this.seltype === 'PRD' ? this.code : this.selitem;
    if (!isNamed || !this.folder) {
      chooser.value = '';
      return isNamed ? this.user.showtoast(noPictureFolder) : refuse(this.user, ['selitem', 'Enter Name.']);
    }
    // The whole name of a category, since others may begin with the same word.
    const altcode = pictureName(this.seltype === 'PRD' ? this.code : this.selitem.trim().replace(/\s+/g, '_'));
    this.busy = true;
    const { seltype, selitem: prod_name } = this;
    try {
      const picture = await storePicture(this.user, this.folder, { file, altcode, prod_name });
      if (this.isChosen(seltype, prod_name)) this.show(picture);
    } catch {
      this.user.showtoast('Issue in service, Please try again later.');
    }
    this.busy = false;
    chooser.value = '';
  }

  protected readonly saveItem = async (): Promise<void> => {
    if (this.busy) return;
    if (!this.selitem) return refuse(this.user, ['selitem', 'Enter Name']);
    if (!this.img) return refuse(this.user, ['image', 'Select Image']);
    this.busy = true;
    const { seltype: MODE, selitem: NAME, img: IMG, code: CODE } = this;
    const request = this.user.p_service<StatusReply>('saveProduct_test.php', filled({ MODE, NAME, IMG, CODE }));
    const answer = await answerToSave(this.user, request, this.saveItem);
    this.busy = false;
    if (!answer) return;
    if (answer.STATUS !== 'success') return this.user.showtoast(answer.MESSAGE ?? '');
    this.user.showtoast('Updated Successfully');
    if (MODE === 'PRD') await this.items.change(item => item.CODE === CODE, { NAR: IMG });
    else this.ctgData = this.ctgData?.map(row => (row['CTG'] === NAME ? { ...row, CIMGS: IMG } : row));
    if (!this.isChosen(MODE, NAME)) return;
    this.begin();
    await this.checkRadVal();
  };
}
