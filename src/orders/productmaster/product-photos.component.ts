import { Component, effect, inject, input, output, signal, untracked } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { firstValueFrom } from 'rxjs';
import type { ItemRow, StatusReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { IconComponent } from '../../shared/controls/icon.component';
import { Overlays } from '../../shared/picker/overlays.service';
import { PhotoSlot, photoSlots } from '../../shared/photo/photo-slots';
import { renewPictures } from '../../shared/photo/picture';

export interface StoredPhoto {
  code: ItemRow['CODE'];
  path: string;
  slot: number;
}

/** Shows the photos of one item in their numbered places, and uploads new ones. */
@Component({
  selector: 'app-product-photos',
  imports: [IconComponent, IonSpinner],
  templateUrl: './product-photos.component.html',
  styleUrl: './product-photos.component.scss',
})
export class ProductPhotosComponent {
  private readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);
  readonly item = input.required<ItemRow>();
  /** Emits when a photo has been uploaded. */
  readonly stored = output<StoredPhoto>();

  protected readonly img_list = signal<(PhotoSlot & { busy?: boolean })[]>([]);
  /** Added to the addresses of photos, since a replaced photo keeps its address and would come from the cache. */
  protected random_no = `?${Date.now()}`;
  private code: ItemRow['CODE'];

  constructor() {
    effect(() => {
      const { CODE, NAR } = this.item();
      // An upload changes the item's row, too, but its photo is already shown. Only another item needs a new search.
      if (CODE !== this.code) untracked(() => void this.find((this.code = CODE), NAR));
    });
  }

  private async find(code: ItemRow['CODE'], first: ItemRow['NAR']): Promise<void> {
    this.img_list.set([]);
    const slots = await photoSlots(first, Number(this.user.img_cnt) || 0, this.random_no);
    if (code === this.code) this.img_list.set(slots);
  }

  private write(slot: number, change: Partial<PhotoSlot & { busy: boolean }>): void {
    this.img_list.update(slots => slots.map(one => (one.CNT === slot ? { ...one, ...change } : one)));
  }

  protected async upload(slot: number, chooser: HTMLInputElement): Promise<void> {
    const { user, code } = this;
    const file = chooser.files?.[0];
    if (!file) return;
    // The chooser is reset, since it would ignore a second choice of the same file.
    const form = this.formOf(file, slot);
    chooser.value = '';
    if (user.img_folder === 'X') return user.showtoast('Image folder is missing.');
    this.write(slot, { busy: true });
    const request = user.postForm<StatusReply & { PATH?: string }>(form, `${user.varUrl}upload_image.php`);
    const answer = await firstValueFrom(request).catch(() => undefined);
    const isShown = code === this.code;
    if (isShown) this.write(slot, { busy: false });
    if (!answer) return user.showtoast('Issue in service, Please try again later.');
    const { STATUS, MESSAGE = '', PATH = '' } = answer;
    if (STATUS !== 'success') return user.showtoast(MESSAGE);
    user.showtoast('Image uploaded sucessfully.');
    renewPictures();
    this.random_no = `?${Date.now()}`;
    if (isShown) this.write(slot, { IMG: PATH });
    this.stored.emit({ code, path: PATH, slot });
  }

  private formOf(file: File, slot: number): FormData {
    const { img_path, img_folder, varCstr, varCusr } = this.user;
    const [name, extension] = file.name.split('.');
    const form = new FormData();
    form.append('file', file);
    form.append('path', img_folder);
    form.append('img_path', `${img_path}${img_folder}/${name}.${extension}`);
    form.append('code', String(this.code));
    form.append('cnt', String(slot));
    form.append('CNSTR', encodeURIComponent(varCstr));
    form.append('USR', encodeURIComponent(varCusr));
    return form;
  }

  protected zoom(IMG: string): void {
    this.random_no = `?${Date.now()}`;
    void this.overlays.modal('vstconzoom', { img: IMG + this.random_no });
  }
}
