import { Component, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular';

/** Only the way back: the form of a task comes next. */
@Component({
  selector: 'app-addtask-modal',
  template: `<button class="quiet-action" type="button" (click)="close()">Back</button>`,
})
export class AddtaskModalPage {
  private readonly frame = inject(IonModalToken, { optional: true });
  list: unknown;

  close(): void {
    void this.frame?.dismiss();
  }
}
