import { UserService } from '../../session/user/user.service';
import { refuse } from './refuse';

it('marks the refused field and puts the focus there, until it is changed', () => {
  const showtoast = vi.fn();
  const user = { showtoast, giveWay: vi.fn() } as unknown as UserService;
  document.body.innerHTML = `
    <label class="field"><input name="party" /></label>
    <dialog open>
      <label class="field"><input name="party" id="party" /></label>
      <app-date-field name="day"><label class="field"><input id="day" type="date" /></label></app-date-field>
    </dialog>`;
  const marked = (): string[] => [...document.querySelectorAll('.refused > input')].map(({ id }) => id);

  refuse(user, ['party', 'Please select Party.']);
  expect([showtoast.mock.lastCall, marked(), document.activeElement?.id]).toEqual([
    ['Please select Party.'],
    ['party'],
    'party',
  ]);
  refuse(user, ['day', 'Select From date']);
  expect([marked(), document.activeElement?.getAttribute('aria-invalid')]).toEqual([['day'], 'true']);
  document.activeElement?.dispatchEvent(new Event('input', { bubbles: true }));
  expect([marked(), document.querySelectorAll('[aria-invalid]').length]).toEqual([[], 0]);
});

it.each(['button', 'select'])('focuses a refused %s late enough that Enter does not open it', async kind => {
  document.body.innerHTML = `<${kind} name="user"></${kind}>`;
  refuse({ showtoast: vi.fn(), giveWay: vi.fn() } as unknown as UserService, ['user', 'Please select User.']);
  expect(document.activeElement).toBe(document.body);
  await vi.waitFor(() => expect(document.activeElement?.localName).toBe(kind));
});
