import { Directive, ElementRef, inject, input, OnChanges } from '@angular/core';

/** The tags that may be used in messages. Everything else that looks like a tag is shown as text. */
const tag = /<(\/?(?:b|strong|i|em|u|s|p|ul|ol|li)|br\s*\/?)>/gi;

/** Renders a text with its simple markup. A mail address in angle brackets stays visible. */
@Directive({ selector: '[appMarkup]' })
export class MarkupDirective implements OnChanges {
  readonly appMarkup = input.required<string>();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  ngOnChanges(): void {
    const text = this.appMarkup();
    if (text?.includes('<')) this.element.innerHTML = withMarkup(text);
    else this.element.textContent = text;
  }
}

const escaped = (text: string): string => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

/** Converts a text to safe HTML: the allowed tags, which have no attributes, are kept, and all else is escaped. */
export const withMarkup = (text: string): string =>
  text
    .split(tag)
    // `split` returns the content of each allowed tag at the odd indexes.
    .map((piece, place) => (place % 2 ? `<${piece}>` : escaped(piece)))
    .join('');
