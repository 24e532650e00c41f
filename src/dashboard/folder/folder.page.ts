import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { BarComponent } from '../../shared/bar/bar.component';

const noPicture = 'assets/imgs/no-image.png';

/** A test page for the device's camera. */
@Component({
  selector: 'app-folder',
  imports: [BarComponent, IonContent],
  template: `
    <app-bar [heading]="folder + ' v01'" home="/dashboard" />
    <ion-content>
      <h1>{{ folder }}</h1>
      <strong>{{ folder }}</strong>
      <p>
        Explore <a href="https://ionicframework.com/docs/components" target="_blank" rel="noopener">UI Components</a>
      </p>
      <p>{{ image }}</p>
      <button class="main-action" type="button" (click)="getPicture_2(camera)">Take Picture (CAP)</button>
      <input
        #camera
        type="file"
        accept="image/*"
        capture="environment"
        hidden
        aria-label="Camera"
        (change)="taken(camera)"
      />
      @if (image === 2) {
        <p>Please Retry</p>
      }
      <p><img width="200" [src]="show_image" alt="" /></p>
    </ion-content>
  `,
  styles: 'ion-content { --padding-top: 16px; --padding-start: 16px; --padding-end: 16px; }',
})
export class FolderPage {
  protected readonly folder = inject(ActivatedRoute).snapshot.paramMap.get('id') ?? '';
  /** 0 while the user takes a photo, 1 once there is one, 2 if the camera returned none. */
  protected image?: 0 | 1 | 2;
  protected show_image = noPicture;

  protected getPicture_2(camera: HTMLInputElement): void {
    this.image = 0;
    this.show_image = noPicture;
    camera.value = '';
    setTimeout(() => camera.click(), 1000);
  }

  protected taken({ files }: HTMLInputElement): void {
    const photo = files?.[0];
    const reader = new FileReader();
    reader.onloadend = () => {
      this.image = reader.result ? 1 : 2;
      if (reader.result) this.show_image = reader.result as string;
    };
    if (photo) reader.readAsDataURL(photo);
    else this.image = 2;
  }
}
