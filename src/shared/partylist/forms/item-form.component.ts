import { Component, computed, DestroyRef, inject, input, OnInit, output, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { SaveKey } from '../../../session/save-key';
import { UserService } from '../../../session/user/user.service';
import { FieldComponent } from '../../controls/field.component';
import { noPictureFolder, PictureFolder, pictureFolder, pictureName, storePicture } from '../../photo/item-pictures';
import { askBeforeClosing } from '../../form/leaving';
import { refuse } from '../../form/refuse';
import { UnsavedForm } from '../../form/unsaved-form';
import { ListFrameComponent } from '../frame/list-frame.component';
import { Mode } from '../modes';
import { freshAddress } from '../picture/picture.component';
import { save } from './save';

/** A form to define an item with its picture. */
@Component({
  selector: 'app-item-form',
  imports: [FieldComponent, FormsModule, ListFrameComponent],
  templateUrl: './item-form.component.html',
  styleUrl: './form.scss',
  providers: [UnsavedForm],
})
export class ItemFormComponent implements OnInit {
  private readonly user = inject(UserService);
  private readonly form = inject(DestroyRef);
  private readonly key = new SaveKey();
  private readonly unsaved = inject(UnsavedForm);
  readonly mode = input.required<Mode>();
  readonly picked = output<unknown>();

  protected item_name = '';
  /** The address of the uploaded picture, or "". */
  protected readonly img = signal('');
  protected readonly busy = signal(false);
  protected readonly shown = computed(() => freshAddress(this.img()));

  private folder?: PictureFolder;

  constructor() {
    askBeforeClosing(() => this.unsaved.mayBeLeft(this.entered, this.busy()));
  }

  private get entered(): object {
    return { name: this.item_name, img: this.img() };
  }

  ngOnInit(): void {
    void this.gentblParam();
  }

  readonly gentblParam = async (): Promise<void> => {
    this.folder = await pictureFolder(this.user, this.gentblParam);
  };

  async upload(chooser: HTMLInputElement): Promise<void> {
    const file = chooser.files?.[0];
    // Cleared, so that the user can choose the same picture again after a missing name or a failed upload.
    chooser.value = '';
    if (!file) return;
    const { folder, item_name } = this;
    if (!item_name || !folder) return this.user.showtoast(item_name ? noPictureFolder : 'Enter Item Name.');
    this.busy.set(true);
    try {
      const altcode = `${pictureName(item_name.trim().split(' ')[0])}_${this.user.onlyTimeH(new Date())}`;
      this.img.set(await storePicture(this.user, folder, { file, altcode, prod_name: item_name }));
    } catch {
      this.user.showtoast('Issue in service, Please try again later.');
    } finally {
      this.busy.set(false);
    }
  }

  async save(): Promise<void> {
    if (!this.item_name) return refuse(this.user, ['name', 'Enter Item Name']);
    if (!this.img()) return refuse(this.user, ['image', 'Select Image']);
    this.busy.set(true);
    const item = { NAME: this.item_name, IMG: this.img() };
    const form = { script: 'saveProduct.php', fields: item, done: 'Item Saved Successfully', key: this.key };
    const saved = await save(this.user, form, () => this.save());
    this.busy.set(false);
    if (saved) this.unsaved.begin(this.entered);
    if (saved && !this.form.destroyed) this.picked.emit({ SAVE: 'Y' });
  }
}
