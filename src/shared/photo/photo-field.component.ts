import { Component, inject, input, model, output } from '@angular/core';
import { UserService } from '../../session/user/user.service';
import { FieldComponent } from '../controls/field.component';
import { Overlays } from '../picker/overlays.service';

/** A form's photo: a button that opens the camera, and the picture taken with it. */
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

  /** The photo as a data URL; empty if there is none. */
  readonly image = model.required<string>();
  readonly label = input('Click Picture');
  /** Whether Save would refuse the form because its photo is missing. */
  readonly lacking = input(false);
  /** Emits when the user taps the button for the camera. */
  readonly wanted = output();

  protected async viewimage(): Promise<void> {
    const picture = { type: 'MARKVISIT', img: this.image() };
    if ((await this.overlays.modal('vstconzoom', picture)) === 'NOIMAGE') this.image.set('');
  }
}
