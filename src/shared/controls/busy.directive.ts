import { booleanAttribute, Directive, input } from '@angular/core';

/** For a button whose action takes a while: shows a spinner and disables the button until it is done. */
@Directive({
  selector: 'button[appBusy]',
  host: { '[disabled]': 'appBusy() || disabled()', '[attr.aria-busy]': 'appBusy()' },
})
export class BusyDirective {
  readonly appBusy = input.required<boolean>();
  /** Disables the button for any other reason. */
  readonly disabled = input(false, { transform: booleanAttribute });
}
