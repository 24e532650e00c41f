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
import { Amount, num } from './bill-math';
import { scannerGap } from '../platform/scanner';

/**
 * A number that counts while the cashier types it. A scanner types here, too, and its code is no amount: only what stands
 * for a moment counts.
 */
@Directive({
  selector: 'input[appTyped]',
  // Whoever taps an amount means another one, not more digits.
  host: { '(click)': 'field.select()', '(input)': 'wait()', '(change)': 'count()', '(blur)': 'show()' },
})
export class TypedDirective implements OnDestroy {
  /** What the bill says. */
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
    // What was refused or corrected is so in the field as well.
    afterNextRender({ write: () => this.show() }, { injector: this.injector });
  }

  private get isHeld(): boolean {
    const [typed, held] = [this.field.value, String(this.held() ?? '')];
    return !typed === !held && num(typed) === num(held);
  }

  /** What is being typed stays as it is: "12." is on its way to 12.5. */
  protected show(): void {
    const text = String(this.held() ?? '');
    if (!this.isHeld || document.activeElement !== this.field) this.field.value = text;
  }
}
