import { AfterViewChecked, ChangeDetectionStrategy, Component, ElementRef, inject, input } from '@angular/core';
import { IconComponent } from './icon.component';
import type { IconName } from './icons';

/**
 * A field of a form: shows an icon and a label before the control inside. The host is a `label` around an input, a
 * `button` whose `output` shows what was picked, or a `div` for a value that can't be changed.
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
    '[attr.aria-description]': "isRequired && isButton ? 'required' : null",
    '(focusin)': 'keepInView()',
    '(window:resize)': 'keepInView()',
  },
})
export class FieldComponent implements AfterViewChecked {
  readonly label = input.required<string>({ alias: 'appField' });
  readonly icon = input<IconName>();
  /** Marks a required field by a red star before the label. */
  readonly needed = input(false, { transform: (value: unknown) => value !== false && value != null });
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly isButton = this.host instanceof HTMLButtonElement;

  constructor() {
    if (this.isButton) this.host.setAttribute('type', 'button');
  }

  /** Forms without stars mark a field as `wanted` while Save would refuse it. */
  protected get isRequired(): boolean {
    return this.needed() || this.host.classList.contains('wanted');
  }

  /** Scrolls the focused control into view with its label, since a phone's keyboard covers half the window. */
  protected keepInView(): void {
    if (this.host.querySelector(':scope > :focus')) this.host.scrollIntoView({ block: 'nearest' });
  }

  /** Checks for a value here because the page has written its values into the controls by now. */
  ngAfterViewChecked(): void {
    const control = this.host.querySelector<HTMLInputElement>(':scope > :is(input, select, textarea, output)');
    if (!control) return;
    // Browsers leave an `output` out of a button's name, and screen readers would not tell what was picked.
    const role = this.isButton ? 'none' : null;
    const required = this.isRequired && control.localName !== 'output' ? 'true' : null;
    // This runs at each check, and setting an attribute counts as a change even if its value stays the same.
    if (control.role !== role) control.role = role;
    if (control.ariaRequired !== required) control.ariaRequired = required;
    // An empty field shows its label in place of the value. If the control has an example as its placeholder, the label
    // stays above it.
    this.host.classList.toggle('blank', isBlank(control));
    this.host.classList.toggle('example', !!control.placeholder && control.placeholder !== this.label());
  }
}

function isBlank(control: HTMLInputElement | HTMLSelectElement | HTMLOutputElement): boolean {
  if (control instanceof HTMLOutputElement) return !control.textContent.trim();
  if (control instanceof HTMLSelectElement) return !control.selectedOptions[0]?.text.trim();
  // A half-typed date, or letters in a number field, have no value yet, but the user sees them.
  return control.type !== 'file' && !control.value && !control.validity.badInput;
}
