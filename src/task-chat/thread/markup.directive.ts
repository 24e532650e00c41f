import { Directive, ElementRef, inject, input, OnChanges, SecurityContext } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';

/** Shows a text as markup with everything removed that could run a script. Most texts have none and skip that work. */
@Directive({ selector: '[appMarkup]' })
export class MarkupDirective implements OnChanges {
  readonly appMarkup = input.required<string>();
  /** Shows the text as it was typed. */
  readonly plain = input(false);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly sanitizer = inject(DomSanitizer);

  ngOnChanges(): void {
    const text = this.appMarkup();
    if (this.plain() || !/[<&]/.test(text)) this.element.textContent = text;
    else this.element.innerHTML = this.sanitizer.sanitize(SecurityContext.HTML, text) ?? '';
  }
}
