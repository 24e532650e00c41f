import { Directive, inject } from '@angular/core';
import { Scanner } from '../../platform/scanner';
import { UserService } from '../../session/user/user.service';

/**
 * For a number that is typed by hand. If the user scans an item while the focus is still in this field, the barcode is
 * typed into it: this directive then restores the number.
 */
@Directive({ selector: 'input[appByHand]', host: { '(keydown)': 'read($event)' } })
export class ByHandDirective {
  private readonly user = inject(UserService);
  private readonly scanner = new Scanner();

  protected read(event: KeyboardEvent): void {
    if (!this.scanner.read(event)) return;
    // The scanner ends a barcode with Enter, which would submit the form.
    event.preventDefault();
    this.user.showtoast('A barcode was scanned into this field. It is as it was before.');
  }
}
