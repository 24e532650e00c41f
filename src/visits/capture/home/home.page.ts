import { Component } from '@angular/core';
import { CapturePage, captureParts } from '../capture.page';

/** The capture page of browsers. */
@Component({
  selector: 'app-home',
  templateUrl: '../capture.page.html',
  styleUrl: '../capture.page.scss',
  imports: captureParts,
})
export class HomePage extends CapturePage {
  protected get_ratio(): void {
    this.setRatio(this.user.filter_gentbl('IMAGE RATIO')[0]);
  }

  /** Patrols prove where they are, so a browser must not show them old pictures. */
  protected override get gallery_allowed(): boolean {
    return this.user.app_type !== 'SUPERVISOR' && super.gallery_allowed;
  }
}
