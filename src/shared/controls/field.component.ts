import { ChangeDetectionStrategy, Component, effect, ElementRef, inject, input } from '@angular/core';
import { IconComponent } from './icon.component';
import type { IconName } from './icons';

/**
 * A form's field: label and icon before the control that stands inside. It dresses a `label` around what is typed into,
 * a `button` whose `output` shows what was picked, and a `div` for what nobody changes.
 */
@Component({
  selector: '[appField]',
  imports: [IconComponent],
  template: `
    @if (icon(); as name) {
      <ion-icon [name]="name" />
    }
    <span>{{ label() }}</span>
    <ng-content />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { class: 'field', '[class.needed]': 'needed()' },
})
export class FieldComponent {
  readonly label = input.required<string>({ alias: 'appField' });
  readonly icon = input<IconName>();
  /** A save wants it: a red star says so before the label. */
  readonly needed = input(false, { transform: (value: unknown) => value !== false && value != null });
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private shown = '';

  constructor() {
    if (this.host instanceof HTMLButtonElement) this.host.type = 'button';
    // An empty control shows the label in its stead. Where the page has an example there, the label stays above it.
    effect(() => {
      const label = this.label();
      for (const control of this.host.querySelectorAll<HTMLInputElement>(':scope > :is(input, textarea)')) {
        if (control.placeholder === this.shown) control.placeholder = label;
        this.host.classList.toggle('example', control.placeholder !== label);
      }
      this.shown = label;
    });
  }
}
