import { TestBed } from '@angular/core/testing';
import { LongTextComponent } from './long-text.component';

function show(text: string, term = '') {
  const fixture = TestBed.createComponent(LongTextComponent);
  const page = fixture.nativeElement as HTMLElement;
  const set = (inputs: object) => {
    for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
    fixture.detectChanges();
  };
  set({ text, term });
  return {
    set,
    text: () => page.textContent,
    tap: () => {
      page.querySelector('button')?.click();
      fixture.detectChanges();
    },
    isCut: () => !!page.querySelector('.brief'),
  };
}

const reply = 'The pump on the second floor hums, and the guard says that it has done so since Monday.';
const history = `It drips\n${reply}\n${reply}\nAsk Anil, who has the key.`;

it('shows only the first lines of a long text until it is tapped', () => {
  const { isCut, set, tap, text } = show(history);
  expect(isCut()).toBe(true);
  tap();
  expect([isCut(), text()]).toEqual([false, history]);
  set({ text: `${history}\nDone` });
  expect(isCut()).toBe(true);
  set({ text: 'It drips' });
  expect(isCut()).toBe(false);
});

it.each([
  ['at the searched word if that is far down', 'key', '… Ask Anil, who has the key.'],
  ['at the top if the word is in the first lines', 'drips', history],
  ['at the top if the word is not found', 'zebra', history],
])('begins %s', (_, term, shown) => expect(show(history, term).text()).toBe(shown));

it('begins with its first word, not with blank lines', () => {
  const { isCut, text } = show(`\n\n\n${history}`);
  expect([isCut(), text()]).toEqual([true, history]);
  expect(show('\n\n\nIt drips').isCut()).toBe(false);
});
