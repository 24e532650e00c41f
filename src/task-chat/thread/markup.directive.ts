import { Directive, ElementRef, inject, input, OnChanges } from '@angular/core';

/** The markup that people and reports use in messages. Whatever else looks like a tag was typed as text. */
const tag = /<(\/?(?:b|strong|i|em|u|s|p|ul|ol|li)|br\s*\/?)>/gi;

/** Shows a text with its simple markup; an address in angle brackets stays in sight. */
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

/** The text as HTML in which only the known tags, without attributes, are tags. */
export const withMarkup = (text: string): string =>
  text
    .split(tag)
    // Every other piece is what stands between the brackets of a known tag.
    .map((piece, place) => (place % 2 ? `<${piece}>` : escaped(piece)))
    .join('');
