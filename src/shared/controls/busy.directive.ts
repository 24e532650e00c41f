import { booleanAttribute, Directive, input } from '@angular/core';

/** A button whose work takes a while: until it is done, it turns and can't be pressed again. */
@Directive({
  selector: 'button[appBusy]',
  host: { '[disabled]': 'appBusy() || disabled()', '[attr.aria-busy]': 'appBusy()' },
})
export class BusyDirective {
  readonly appBusy = input.required<boolean>();
  /** What else holds it. */
  readonly disabled = input(false, { transform: booleanAttribute });
}
