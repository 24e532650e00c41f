import { AfterViewInit, Component, ElementRef, inject, input, OnDestroy } from '@angular/core';
import { money, numeric } from '../../../platform/money';
import { UserService } from '../../../session/user/user.service';
import { FieldComponent } from '../../../shared/controls/field.component';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { Batches } from '../../batches';
import { Bill } from '../../bill';
import { BillLine, isInclusive, stockQuantity } from '../../bill-line';
import { Amount } from '../../bill-math';
import { Lines } from '../../lines';
import { Masters } from '../../masters';
import { PictureDirective } from '../../../shared/photo/picture';
import { TypedDirective } from '../../typed';

/** One line in detail, over the whole page: its item, batch, discount and taxes. */
@Component({
  selector: 'app-line-sheet',
  imports: [FieldComponent, IconButtonComponent, PictureDirective, TypedDirective],
  templateUrl: './line-sheet.component.html',
  styleUrl: './line-sheet.component.scss',
})
export class LineSheetComponent implements AfterViewInit, OnDestroy {
  protected readonly user = inject(UserService);
  protected readonly bill = inject(Bill);
  protected readonly batches = inject(Batches);
  protected readonly lines = inject(Lines);
  protected readonly masters = inject(Masters);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly line = input.required<BillLine>();
  /** Whether the remark is entered here, because the list of lines has no field for it. */
  readonly remarks = input(false);

  protected readonly tabs = [
    ['product', 'Product'],
    ['detail', 'Detail'],
  ] as const;
  protected readonly isInclusive = isInclusive;
  protected readonly money = money;
  private readonly opener = document.activeElement as HTMLElement | null;

  ngAfterViewInit(): void {
    this.focus('.back');
  }

  ngOnDestroy(): void {
    // Returns the focus, unless the next scan has already taken it.
    setTimeout(() => document.activeElement === document.body && this.opener?.isConnected && this.opener.focus());
  }

  protected get facts(): [label: string, value: Amount][] {
    const line = this.line();
    return [
      ['MRP', money(line.MP)],
      ['Rate', money(line.RATE)],
      ['Rate+Taxes', money(line.ratewithtaxes)],
      ['Unit', line.UNIT],
      ['Conv Sale', line.CALSTOCK === 'Y' ? stockQuantity(line) : ''],
    ];
  }

  protected get taxes(): [label: string, percent: Amount, amount: Amount][] {
    const { VATPERCENT, CGST, SGST, CESS, c_vat, c_cgst, c_sgst, c_cess } = this.line();
    const cess: [string, Amount, Amount] = ['CESS', CESS, c_cess];
    if (numeric(VATPERCENT)) return [['VAT', VATPERCENT, c_vat], cess];
    return [['CGST', CGST, c_cgst], ['SGST', SGST, c_sgst], cess];
  }

  protected get takesDiscount(): boolean {
    return this.line().WOUTREQ === 'Y';
  }
  /** Orders of delivery services come with a discount, so they need no password. */
  protected get takesAmount(): boolean {
    return this.takesDiscount && (this.masters.mayDiscount || ['SWIGGY', 'ZOMATO'].includes(this.bill.appname));
  }

  protected chk_pwd(): void {
    if (!this.masters.mayDiscount) this.user.showtoast('Invalid Password');
    setTimeout(() => this.focus(this.masters.mayDiscount ? '.discall' : '.discpwd'), 100);
  }

  protected next(): void {
    const { lists } = this.bill;
    this.lines.addrow(this.line(), this.line() === lists.at(-1));
  }

  private focus = (selector: string): void => this.element.querySelector<HTMLElement>(selector)?.focus();
}
