import { Directive, ElementRef, inject, input, OnChanges } from '@angular/core';
import { asSeen, foldText, wantedText } from '../../platform/rows';

/** Shows a text with the searched letters marked. */
@Directive({ selector: '[appMark]' })
export class MarkDirective implements OnChanges {
  readonly appMark = input.required<unknown>();
  readonly term = input('');
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  // Made once and then only filled: a keystroke changes hundreds of these texts.
  private readonly before = new Text();
  private readonly after = new Text();
  private found?: HTMLElement;

  constructor() {
    this.element.append(this.before);
  }

  ngOnChanges(): void {
    // Of a brief text, blank lines at its beginning would be all that shows.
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

/** Of a brief text only the first lines show: it begins shortly before a word that stands further behind. */
function beginning(text: string, start: number): number {
  const isInSight = start <= 80 && text.slice(0, Math.max(start, 0)).split('\n').length <= 3;
  return isInSight ? 0 : Math.max(text.lastIndexOf('\n', start - 1), text.lastIndexOf(' ', start - 30)) + 1;
}
