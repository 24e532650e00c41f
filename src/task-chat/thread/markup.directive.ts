import { Directive, ElementRef, inject, input, OnChanges, SecurityContext } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';

/** Shows a text as markup with everything removed that could run a script. */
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
    // Cleaning takes longer than all else that a message needs. Without a tag there is nothing to clean.
    else this.element.innerHTML = text.includes('<') ? this.clean(text) : text;
  }

  private clean = (text: string): string => this.sanitizer.sanitize(SecurityContext.HTML, text) ?? '';
}
