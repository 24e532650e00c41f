/**
 * Marks every occurrence of a text in the thread, in reading order. Only text nodes are split, so markup neither
 * matches nor changes.
 */
export class TextSearch {
  private hits: HTMLElement[] = [];

  mark(thread: HTMLElement, term: string): number {
    this.clear();
    const escaped = term.trim().replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
    // iPhones write curved apostrophes, and who searches has another phone.
    const pattern = new RegExp(escaped.replace(/['`‘’]/g, "['`‘’]").replace(/ +/g, ' +'), 'gi');
    for (const element of thread.querySelectorAll('.text')) this.markElement(element, pattern);
    return this.hits.length;
  }

  private markElement(element: Element, pattern: RegExp): void {
    if (element.textContent.search(pattern) < 0) return;
    const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
    const texts: Text[] = [];
    while (walker.nextNode()) texts.push(walker.currentNode as Text);
    for (const text of texts) {
      const found = [...text.data.matchAll(pattern)];
      // From the end, so that the places before stay right.
      const marks = found.reverse().map(({ 0: word, index }) => markText(text.splitText(index), word.length));
      this.hits.push(...marks.reverse());
    }
  }

  clear(): void {
    for (const hit of this.hits) {
      const parent = hit.parentNode;
      hit.replaceWith(...hit.childNodes);
      parent?.normalize();
    }
    this.hits = [];
  }

  /** Frames one occurrence, counted from 1, and shows it. False when there is none of that number. */
  show(number: number): boolean {
    const hit = this.hits[number - 1];
    this.hits.forEach(other => other.classList.toggle('current', other === hit));
    if (hit) scrollTo(hit);
    return hit !== undefined;
  }
}

function markText(text: Text, length: number): HTMLElement {
  text.splitText(length);
  const mark = document.createElement('mark');
  text.replaceWith(mark);
  mark.append(text);
  return mark;
}

/** On a long way the days in between get their true height, and a smooth scroll would end elsewhere. */
function scrollTo(hit: HTMLElement): void {
  const isNear = Math.abs(hit.getBoundingClientRect().top) < 2 * innerHeight;
  hit.scrollIntoView({ behavior: isNear ? 'smooth' : 'instant', block: 'center' });
}
