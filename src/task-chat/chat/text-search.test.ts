import { TextSearch } from './text-search';

const thread = document.createElement('div');
const html = '<p class="text">The bold <b>b.</b> is (b)old</p><p>b</p><p class="text">B. end  of Asha’s</p>';
HTMLElement.prototype.scrollIntoView = () => undefined;

describe('the search of a thread', () => {
  beforeEach(() => (thread.innerHTML = html));

  it.each([
    ['b', ['b', 'b', 'b', 'B']],
    ['b.', ['b.', 'B.']],
    ['(b)', ['(b)']],
    ['<b>', []],
    ["end of asha's ", ['end  of Asha’s']],
  ])('marks "%s" only in message texts, in reading order', (term, found) => {
    const search = new TextSearch();
    expect(search.mark(thread, term)).toBe(found.length);
    expect([...thread.querySelectorAll('mark')].map(mark => mark.textContent)).toEqual(found);
    search.clear();
    expect(thread.innerHTML).toBe(html);
  });

  it('highlights one match at a time, and returns false if there is none', () => {
    const search = new TextSearch();
    search.mark(thread, 'old');
    expect([search.show(1), search.show(2), search.show(3)]).toEqual([true, true, false]);
    search.show(2);
    expect([...thread.querySelectorAll('mark')].map(mark => mark.className)).toEqual(['', 'current']);
    search.clear();
    expect(search.show(1)).toBe(false);
  });
});
