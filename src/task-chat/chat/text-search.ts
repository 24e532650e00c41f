/**
 * Marks every occurrence of a text in the thread, in reading order. Only text nodes are split, so markup neither
 * matches nor changes.
 */
export class TextSearch {
  private hits: HTMLElement[] = [];

  mark(thread: HTMLElement, term: string): number {
    this.clear();
    const escaped = term.trim().replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
    // iPhones type curved apostrophes and other phones straight ones, so each kind matches all of them.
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
      // Splits the text from its end, so that the positions of the earlier matches stay valid.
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

  /** Highlights the match with this number, counted from 1, and scrolls to it. Returns false if there is none. */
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

/**
 * Smooth scrolling is only for short distances: on a long one, the days in between change their height while they are
 * rendered, and the scroll would end in the wrong place.
 */
function scrollTo(hit: HTMLElement): void {
  const isNear = Math.abs(hit.getBoundingClientRect().top) < 2 * innerHeight;
  hit.scrollIntoView({ behavior: isNear ? 'smooth' : 'instant', block: 'center' });
}
