import { Directive, HostListener, inject, OnInit, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { GentblRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { IconComponent } from '../../shared/controls/icon.component';
import { FormFootComponent } from '../../shared/form/form-foot.component';
import { LeftForms } from '../../shared/form/left-forms.service';
import { CropBoxComponent } from './crop-box.component';
import { reducedPicture } from './picture';

export const captureParts = [CropBoxComponent, IonContent, FormFootComponent, IonHeader, IconComponent, IonToolbar];

/** Takes one photo for the form that asked for it, lets the user crop it, and leads back. */
@Directive()
export abstract class CapturePage implements OnInit {
  protected readonly user = inject(UserService);
  private readonly leftForms = inject(LeftForms);
  private readonly cropBox = viewChild(CropBoxComponent);

  /** The reduced picture that is handed back to the form, or "" if there is none. */
  protected image = '';
  /** Whether the picture was cropped or removed. Then another one can be taken. */
  protected isSaved = false;
  protected reducing = false;
  protected image_ratio = 20;
  private shots = 0;
  private isLeft = false;

  ngOnInit(): void {
    this.get_ratio();
  }

  /** Reads how far pictures are reduced. The app and the browser take this from different settings. */
  protected abstract get_ratio(): void;

  protected setRatio(row?: GentblRow): void {
    const percent = Number(row?.NAME);
    if (percent > 0) this.image_ratio = percent;
  }

  /** Whether stored photos may be chosen. Companies can demand a new one as proof of a visit or a working day. */
  protected get gallery_allowed(): boolean {
    const { user } = this;
    const ofDay = user.c_action === 'ATTENDANCE' || user.ATTENDANCE_DASH === 'Y';
    const isNamed = (type: string, name: string): boolean => user.filter_gentbl(type)[0]?.NAME === name;
    const forbidden = ofDay ? isNamed('ATTENDANCE GALLERY NOT ALLOWED', 'N') : isNamed('VISIT IMAGE MANDATORY', 'Y');
    return user.gallery_hide !== 'Y' && !forbidden;
  }

  protected async getPicture(input: HTMLInputElement): Promise<void> {
    const [file] = input.files ?? [];
    if (!file) return;
    const shot = ++this.shots;
    this.reducing = true;
    const isPicture = file.type.includes('image');
    // Some phones don't tell a photo's type, so files of all other types are tried as photos.
    const photo = isPicture ? file : file.slice(0, file.size, 'image/jpeg');
    const picture = await reducedPicture(photo, this.image_ratio).catch(() => undefined);
    // Without this, choosing the same file again would fire no event.
    input.value = '';
    if (shot !== this.shots) return;
    this.reducing = false;
    if (!picture) {
      return this.user.showtoast(isPicture ? 'This picture can not be read.' : 'Please choose a picture.');
    }
    this.image = picture;
    this.isSaved = false;
  }

  protected crop(): void {
    this.image = this.cropBox()?.cut() ?? this.image;
    this.isSaved = true;
  }

  protected reset(): void {
    this.image = '';
    this.isSaved = true;
  }

  /** Goes back only once: a double tap would lead past the form. */
  protected async leave(): Promise<void> {
    if (this.isLeft) return;
    this.isLeft = true;
    try {
      await this.leftForms.finish(this.image);
    } catch (failure) {
      // If the storage is full, the user is told, and can tap again.
      this.isLeft = false;
      throw failure;
    }
  }

  /** The device's own back button also leads to the form, which restores its entry only if `backfrom` is "camera". */
  @HostListener('window:popstate')
  protected cameBack(): void {
    this.user.backfrom = 'camera';
  }
}
