import {
  afterNextRender,
  Directive,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  OnDestroy,
  output,
} from '@angular/core';
import { numeric } from '../platform/money';
import { scannerGap } from '../platform/scanner';
import { Amount } from './bill-math';

/**
 * A number field whose value takes effect while the cashier types. It waits a moment first, because a barcode scanner
 * may type into the field, too, and its code is no amount.
 */
@Directive({
  selector: 'input[appTyped]',
  // A tap selects the whole amount, because the cashier wants to replace it, not to add digits.
  host: { '(click)': 'field.select()', '(input)': 'wait()', '(change)': 'count()', '(blur)': 'show()' },
})
export class TypedDirective implements OnDestroy {
  /** The value on the bill. */
  readonly held = input.required<Amount>({ alias: 'appTyped' });
  readonly typed = output<string>();
  protected readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private counting?: ReturnType<typeof setTimeout>;

  constructor() {
    effect(() => this.show());
  }

  ngOnDestroy(): void {
    clearTimeout(this.counting);
  }

  protected wait(): void {
    clearTimeout(this.counting);
    this.counting = setTimeout(() => this.count(), 2 * scannerGap);
  }

  protected count(): void {
    clearTimeout(this.counting);
    if (!this.isHeld) this.typed.emit(this.field.value);
    // The bill may have refused or corrected the value. The field then shows the result.
    afterNextRender({ write: () => this.show() }, { injector: this.injector });
  }

  private get isHeld(): boolean {
    const [typed, held] = [this.field.value, String(this.held() ?? '')];
    return !typed === !held && numeric(typed) === numeric(held);
  }

  /** Shows the value of the bill, but leaves unfinished input alone: "12." may become "12.5". */
  protected show(): void {
    const text = String(this.held() ?? '');
    if (!this.isHeld || document.activeElement !== this.field) this.field.value = text;
  }
}
