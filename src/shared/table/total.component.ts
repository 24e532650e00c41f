import { Component, inject, input } from '@angular/core';
import { money } from '../../platform/money';
import { UserService } from '../../session/user/user.service';

/** A total with the currency's sign and two decimals. */
@Component({
  selector: 'app-total',
  template: '<span [innerHTML]="user.cur_symbol"></span>&nbsp;{{ money(of()) }}',
  styles: `
    :host {
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }
  `,
})
export class TotalComponent {
  protected readonly user = inject(UserService);
  readonly of = input<string | number | null>();
  protected readonly money = money;
}
