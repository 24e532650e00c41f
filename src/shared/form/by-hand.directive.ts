import { Directive, inject } from '@angular/core';
import { Scanner } from '../../platform/scanner';
import { UserService } from '../../session/user/user.service';

/** A number that nobody scans. Whoever scans the next item while the focus is still here has typed its barcode into it. */
@Directive({ selector: 'input[appByHand]', host: { '(keydown)': 'read($event)' } })
export class ByHandDirective {
  private readonly user = inject(UserService);
  private readonly scanner = new Scanner();

  protected read(event: KeyboardEvent): void {
    if (!this.scanner.read(event)) return;
    // Its Enter would send the form.
    event.preventDefault();
    this.user.showtoast('A barcode was scanned into this field. It is as it was before.');
  }
}
