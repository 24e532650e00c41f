import { Directive, ElementRef, inject, input, OnChanges } from '@angular/core';
import { foldText } from '../platform/rows';

/** Shows a text with the searched letters marked. */
@Directive({ selector: '[appMark]' })
export class MarkDirective implements OnChanges {
  readonly appMark = input.required<unknown>();
  readonly term = input('');
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  ngOnChanges(): void {
    const text = String(this.appMark() ?? '');
    const wanted = foldText(this.term());
    const start = wanted ? foldText(text).indexOf(wanted) : -1;
    if (start < 0) {
      this.element.textContent = text;
      return;
    }
    const end = start + wanted.length;
    const found = document.createElement('mark');
    found.textContent = text.slice(start, end);
    this.element.replaceChildren(text.slice(0, start), found, text.slice(end));
  }
}
