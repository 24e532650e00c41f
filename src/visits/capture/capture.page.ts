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

  /** The picture as it is handed back, reduced already; "" without one. */
  protected image = '';
  /** Cropped, or thrown away: another one may be taken. */
  protected isSaved = false;
  protected reducing = false;
  protected image_ratio = 20;
  private shots = 0;
  private isLeft = false;

  ngOnInit(): void {
    this.get_ratio();
  }

  /** Whose setting tells how far pictures are reduced differs between the app and the browser. */
  protected abstract get_ratio(): void;

  protected setRatio(row?: GentblRow): void {
    const percent = Number(row?.NAME);
    if (percent > 0) this.image_ratio = percent;
  }

  /** A picture that proves a visit, or the working day, must be taken there and then. */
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
    // Some phones can't tell what a file is, which may be a photo all the same.
    const photo = isPicture ? file : file.slice(0, file.size, 'image/jpeg');
    const picture = await reducedPicture(photo, this.image_ratio).catch(() => undefined);
    // The same file may be chosen again.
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

  /** The second tap of a double one would lead back past the form. */
  protected async leave(): Promise<void> {
    if (this.isLeft) return;
    this.isLeft = true;
    try {
      await this.leftForms.finish(this.image);
    } catch (failure) {
      // On a full device, which its user hears of, the next tap may lead back.
      this.isLeft = false;
      throw failure;
    }
  }

  /** The device's own way back leads to the form as well, which must not come empty. */
  @HostListener('window:popstate')
  protected cameBack(): void {
    this.user.backfrom = 'camera';
  }
}
