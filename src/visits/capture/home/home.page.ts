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

  /** In the supervisor edition photos prove where a patrol is, so stored pictures can't be chosen in a browser. */
  protected override get gallery_allowed(): boolean {
    return this.user.app_type !== 'SUPERVISOR' && super.gallery_allowed;
  }
}
