import {
  afterNextRender,
  computed,
  Directive,
  ElementRef,
  inject,
  Injector,
  input,
  OnDestroy,
  output,
} from '@angular/core';
import { Amount, num } from './bill-math';
import { scannerGap } from './scanner';

/**
 * A number that counts while the cashier types it. A scanner types here, too, and its code is no amount: only what stands
 * for a moment counts.
 */
@Directive({
  selector: 'input[appTyped]',
  host: { '[value]': 'shown()', '(input)': 'wait()', '(change)': 'count()' },
})
export class TypedDirective implements OnDestroy {
  /** What the bill says. */
  readonly held = input.required<Amount>({ alias: 'appTyped' });
  readonly typed = output<string>();
  protected readonly shown = computed(() => String(this.held() ?? ''));
  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private counting?: ReturnType<typeof setTimeout>;

  ngOnDestroy(): void {
    clearTimeout(this.counting);
  }

  protected wait(): void {
    clearTimeout(this.counting);
    this.counting = setTimeout(() => this.count(), 2 * scannerGap);
  }

  protected count(): void {
    const { field, injector } = this;
    clearTimeout(this.counting);
    if (field.value === this.shown()) return;
    this.typed.emit(field.value);
    // What was refused or corrected is so in the field as well.
    const correct = (): void => {
      if (num(field.value) !== num(this.shown())) field.value = this.shown();
    };
    afterNextRender({ write: correct }, { injector });
  }
}
