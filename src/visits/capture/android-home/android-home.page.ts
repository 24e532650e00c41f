import { Component } from '@angular/core';
import { CapturePage, captureParts } from '../capture.page';

/** The capture page of the phone's app. */
@Component({
  selector: 'app-android-home',
  templateUrl: '../capture.page.html',
  styleUrl: '../capture.page.scss',
  imports: captureParts,
})
export class AndroidHomePage extends CapturePage {
  /** Nobody waits for the answer: a photo can be taken without it. */
  protected get_ratio(): void {
    this.user.selectdata_parameter('', 'IMAGE RATIO').subscribe({
      next: answer => this.setRatio(answer?.[0]?.['IMAGE RATIO']?.[0]),
      error: () => undefined,
    });
  }
}
