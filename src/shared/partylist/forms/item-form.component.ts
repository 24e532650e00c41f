import { Component, computed, DestroyRef, inject, input, OnInit, output, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cubeOutline, imageOutline } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { StatusReply } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { answerOf } from '../../answer';
import { refuse } from '../../refuse';
import { ListFrameComponent } from '../frame/list-frame.component';
import { Mode } from '../modes';
import { freshAddress } from '../picture/picture.component';
import { save, tryLater } from './save';

const noPath = 'Enter Path for Image upload in gentbl.';

/** Defines an item with its picture. */
@Component({
  selector: 'app-item-form',
  imports: [FormsModule, IonIcon, ListFrameComponent],
  templateUrl: './item-form.component.html',
  styleUrl: './form.scss',
})
export class ItemFormComponent implements OnInit {
  private readonly user = inject(UserService);
  private readonly form = inject(DestroyRef);
  readonly mode = input.required<Mode>();
  readonly picked = output<unknown>();

  protected item_name = '';
  /** The stored picture's address, once it is uploaded. */
  protected readonly img = signal('');
  protected readonly busy = signal(false);
  protected readonly shown = computed(() => freshAddress(this.img()));

  // Where the company keeps its pictures
  private img_path = '';
  private img_folder = '';
  private img_size = '';

  constructor() {
    addIcons({ cubeOutline, imageOutline });
  }

  ngOnInit(): void {
    void this.gentblParam();
  }

  async gentblParam(): Promise<void> {
    const type = 'PRODUCT IMAGE PATH';
    const request = this.user.selectdata_parameter('execute', type);
    const [lists] = (await answerOf(this.user, request, () => this.gentblParam())) ?? [];
    const [row] = lists?.[type] ?? [];
    this.img_path = row?.NAME ?? '';
    this.img_folder = row?.PRODCONS ?? '';
    this.img_size = row?.PERCENT ?? '';
    if (lists?.[type] && !this.img_path) this.user.showtoast(noPath);
  }

  async upload(chooser: HTMLInputElement): Promise<void> {
    const file = chooser.files?.[0];
    if (!file) return;
    const refused = !this.item_name ? 'Enter Item Name.' : !this.img_path ? noPath : '';
    if (refused) {
      // The same picture can be chosen again once the name is there.
      chooser.value = '';
      return this.user.showtoast(refused);
    }
    this.busy.set(true);
    try {
      this.img.set(await this.send(file));
    } catch {
      this.user.showtoast('Issue in service, Please try again later.');
    } finally {
      this.busy.set(false);
    }
  }

  /** Stores the picture under the item's name and the time; answers its address, or nothing when it was refused. */
  private async send(file: File): Promise<string> {
    const folder = this.img_path + this.img_folder;
    const extension = file.name.slice(file.name.lastIndexOf('.') + 1);
    const [word] = this.item_name.trim().split(' ');
    // The name becomes part of an address, where these mean something else.
    const altcode = `${word.replace(/[\\/?#%]/g, '')}_${this.user.onlyTimeH(new Date())}`;
    const form = new FormData();
    form.append('cnusr', this.user.varCusr);
    form.append('cnstr', this.user.varCstr);
    form.append('file', file);
    form.append('path', this.img_folder);
    form.append('img_path', encodeURIComponent(`${folder}/${file.name}`));
    form.append('img_size', this.img_size);
    form.append('altcode', altcode);
    form.append('prod_name', this.item_name);
    form.append('type', 'ITEM');
    form.append('dx_cnt', '0');
    const script = `${this.img_path.replace('imgs', 'api')}dorvik_upload_image.php`;
    const answer = await firstValueFrom(this.user.http.post<StatusReply>(script, form));
    const stored = answer.STATUS === 'success';
    this.user.showtoast(stored ? 'Image uploaded successfully.' : (answer.MESSAGE ?? tryLater));
    return stored ? `${folder}/${altcode}.${extension}` : '';
  }

  async save(): Promise<void> {
    if (!this.item_name) return refuse(this.user, ['name', 'Enter Item Name']);
    if (!this.img()) return refuse(this.user, ['image', 'Select Image']);
    this.busy.set(true);
    const item = { NAME: this.item_name, IMG: this.img() };
    const form = { script: 'saveProduct.php', fields: item, done: 'Item Saved Successfully' };
    const saved = await save(this.user, form, () => this.save());
    this.busy.set(false);
    if (saved && !this.form.destroyed) this.picked.emit({ SAVE: 'Y' });
  }
}
