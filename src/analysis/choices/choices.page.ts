import { Component, inject, ViewEncapsulation } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonTitle } from '@ionic/angular/ion-title';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { IonToolbar } from '@ionic/angular/ion-toolbar';

export interface Choice<Value extends string = string> {
  value: Value;
  label: string;
}

/** A modal with a short list. It marks the current value, and closes with the value that the user taps. */
@Component({
  selector: 'app-choices',
  imports: [IconButtonComponent, IconComponent, IonButtons, IonHeader, IonTitle, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title>{{ heading }}</ion-title>
        <ion-buttons slot="end">
          <button appIconButton="Close" icon="close-circle-outline" (click)="close()"></button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <div class="choices" [class.short]="isShort">
      @for (choice of choices; track choice.value) {
        <button
          class="row"
          type="button"
          [attr.aria-current]="choice.value === value || null"
          (click)="close(choice.value)"
        >
          <span class="grow">{{ choice.label }}</span>
          @if (choice.value === value) {
            <ion-icon name="checkmark-outline" />
          }
        </button>
      }
    </div>
  `,
  styles: `
    ion-modal.custom-modal:has(> app-choices) {
      --width: min(400px, 100% - 32px);
      --height: auto;
      --max-height: calc(100% - 32px);
      --border-radius: var(--radius);
    }
    app-choices.ion-page {
      position: relative;
      contain: content;
    }
    app-choices .choices {
      max-height: calc(100vh - 120px);
      overflow: auto;
    }
    app-choices .choices.short {
      display: grid;
      grid-template-columns: repeat(3, 1fr);
    }
    app-choices [aria-current] {
      color: var(--prim-clr);
      font-weight: 600;
    }
    app-choices .row > ion-icon:last-child {
      color: var(--prim-clr);
    }
  `,
  // The styles also apply to the modal around this component, which has to be as large as the list.
  encapsulation: ViewEncapsulation.None,
})
export class ChoicesPage {
  private readonly overlay = inject(IonModalToken, { optional: true });

  // Set by the code that opens the modal
  heading = '';
  choices: Choice[] = [];
  value = '';

  /** Short labels, such as months, are shown three in a row. */
  protected get isShort(): boolean {
    return this.choices.every(({ label }) => label.length < 4);
  }

  protected close(value?: string): void {
    void this.overlay?.dismiss(value);
  }
}
