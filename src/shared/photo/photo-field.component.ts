import { Component, inject, input, model, output } from '@angular/core';
import { UserService } from '../../session/user/user.service';
import { FieldComponent } from '../controls/field.component';
import { Overlays } from '../picker/overlays.service';

/** A form's photo: the way to the camera, and the picture that was taken. */
@Component({
  selector: 'app-photo-field',
  imports: [FieldComponent],
  host: { class: 'form-part' },
  template: `
    @if (user.camera_allowed === 'Y') {
      <button
        [appField]="label()"
        icon="camera-outline"
        name="photo"
        [class.half]="!!image()"
        [class.wanted]="lacking()"
        (click)="wanted.emit()"
      >
        <output></output>
      </button>
    }
    @if (image()) {
      <button class="quiet-action" type="button" (click)="viewimage()">
        <img [src]="image()" alt="" />
        View Image
      </button>
    }
  `,
  styles: `
    .field:not(.half) {
      grid-column: 1 / -1;
    }
    .quiet-action {
      padding-inline: 8px;
    }
    img {
      width: 32px;
      height: 32px;
      object-fit: cover;
      border-radius: 4px;
    }
  `,
})
export class PhotoFieldComponent {
  protected readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);

  /** The photo as a data address, "" for none. */
  readonly image = model.required<string>();
  readonly label = input('Click Picture');
  /** Save wants a photo. */
  readonly lacking = input(false);
  /** The user goes to the camera. */
  readonly wanted = output();

  protected async viewimage(): Promise<void> {
    const picture = { type: 'MARKVISIT', img: this.image() };
    if ((await this.overlays.modal('vstconzoom', picture)) === 'NOIMAGE') this.image.set('');
  }
}
