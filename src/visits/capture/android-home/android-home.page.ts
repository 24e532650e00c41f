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
  /** Doesn't wait for the response, because photos can be taken without it. */
  protected get_ratio(): void {
    this.user.selectdata_parameter('', 'IMAGE RATIO').subscribe({
      next: answer => this.setRatio(answer?.[0]?.['IMAGE RATIO']?.[0]),
      error: () => undefined,
    });
  }
}
