import { Component, computed, inject, input, output } from '@angular/core';
import { UserService } from '../../../session/user/user.service';
import { ListFrameComponent } from '../frame/list-frame.component';
import { Mode } from '../modes';

/** Shows one picture. The opener hands its address over in `user.param_list`. */
@Component({
  selector: 'app-picture',
  imports: [ListFrameComponent],
  template: `
    <app-list-frame [heading]="mode().title ?? ''" (closed)="picked.emit(undefined)">
      <img [src]="address()" width="400" height="400" alt="" />
    </app-list-frame>
  `,
  styles: 'img { display: block; max-width: 100%; margin: 16px auto; object-fit: contain; }',
})
export class PictureComponent {
  readonly mode = input.required<Mode>();
  readonly picked = output<undefined>();
  private readonly img = String(inject(UserService).param_list);
  protected readonly address = computed(() => (this.mode().fresh ? freshAddress(this.img) : this.img));
}

/** A picture may have been replaced at the same address, so the browser's cache isn't used. */
export const freshAddress = (address: string): string =>
  address.startsWith('data:') ? address : `${address}?${Date.now()}`;
