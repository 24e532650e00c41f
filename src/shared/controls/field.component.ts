import { AfterViewChecked, ChangeDetectionStrategy, Component, ElementRef, inject, input } from '@angular/core';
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
  host: {
    class: 'field',
    '[class.needed]': 'needed()',
    '(focusin)': 'keepInView()',
    '(window:resize)': 'keepInView()',
  },
})
export class FieldComponent implements AfterViewChecked {
  readonly label = input.required<string>({ alias: 'appField' });
  readonly icon = input<IconName>();
  /** A save wants it: a red star says so before the label. */
  readonly needed = input(false, { transform: (value: unknown) => value !== false && value != null });
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    if (this.host instanceof HTMLButtonElement) this.host.type = 'button';
  }

  /** A phone's keyboard takes half the window. What is typed into stays in view, with its label. */
  protected keepInView(): void {
    if (this.host.querySelector(':scope > :focus')) this.host.scrollIntoView({ block: 'nearest' });
  }

  /** By now the page has written its values. */
  ngAfterViewChecked(): void {
    const control = this.host.querySelector<HTMLInputElement>(':scope > :is(input, select, textarea, output)');
    if (!control) return;
    // An empty control shows the label in its stead. Where the page has an example there, the label stays above it.
    this.host.classList.toggle('blank', isBlank(control));
    this.host.classList.toggle('example', !!control.placeholder && control.placeholder !== this.label());
  }
}

function isBlank(control: HTMLInputElement | HTMLSelectElement | HTMLOutputElement): boolean {
  if (control instanceof HTMLOutputElement) return !control.textContent.trim();
  if (control instanceof HTMLSelectElement) return !control.selectedOptions[0]?.text.trim();
  // Half a date, or a text in a number, is no value yet but shows.
  return control.type !== 'file' && !control.value && !control.validity.badInput;
}
