import { Directive, ElementRef, inject, input, OnChanges } from '@angular/core';
import { asSeen, foldText, wantedText } from '../../platform/rows';

/** Shows a text and highlights the search term in it. */
@Directive({ selector: '[appMark]' })
export class MarkDirective implements OnChanges {
  readonly appMark = input.required<unknown>();
  readonly term = input('');
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  // These nodes are reused, since each keystroke in a search changes hundreds of texts.
  private readonly before = new Text();
  private readonly after = new Text();
  private found?: HTMLElement;

  constructor() {
    this.element.append(this.before);
  }

  ngOnChanges(): void {
    // In a text cut to its first lines, leading blank lines would hide everything else.
    const text = asSeen(String(this.appMark() ?? '')).trimStart();
    const wanted = wantedText(this.term());
    const start = wanted ? foldText(text).indexOf(wanted) : -1;
    const end = start + wanted.length;
    const from = this.element.classList.contains('brief') ? beginning(text, start) : 0;
    this.before.data = start < 0 ? text : (from ? '… ' : '') + text.slice(from, start);
    if (start < 0) {
      this.found?.remove();
      this.after.remove();
      return;
    }
    this.found ??= document.createElement('mark');
    this.found.textContent = text.slice(start, end);
    this.after.data = text.slice(end);
    if (!this.found.isConnected) this.element.append(this.found, this.after);
  }
}

/** Where a text that is cut to its first lines should begin: shortly before the search term if that is further down. */
function beginning(text: string, start: number): number {
  const isInSight = start <= 80 && text.slice(0, Math.max(start, 0)).split('\n').length <= 3;
  return isInSight ? 0 : Math.max(text.lastIndexOf('\n', start - 1), text.lastIndexOf(' ', start - 30)) + 1;
}
