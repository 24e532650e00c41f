import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { ToastController } from '@ionic/angular/toast-controller';
import { from } from 'rxjs';
import { answerOf, answerToSave } from './answer';
import { NewestRequest } from './newest-request';
import { UserService } from '../../session/user/user.service';

const failure = Promise.reject(new Error('offline'));
failure.catch(() => undefined);

describe('the handling of responses', () => {
  const create = vi.fn();
  let user: UserService;

  beforeEach(() => {
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    create.mockReset();
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), { provide: ToastController, useValue: { create } }],
    });
    user = TestBed.inject(UserService);
    user.live_offline = 'LIVE';
  });
  afterEach(() => vi.restoreAllMocks());

  it('shows one message after another, without duplicates', async () => {
    const closes: (() => void)[] = [];
    const onDidDismiss = () => new Promise<void>(done => closes.push(done));
    create.mockResolvedValue({ present: vi.fn(), onDidDismiss });
    for (const message of ['Saved', 'Saved', '', 'Mail sent']) user.showtoast(message);
    const shown = (): string[] => create.mock.calls.map(([{ message }]) => message);
    await vi.waitFor(() => expect(closes).toHaveLength(1));
    expect(shown()).toEqual(['Saved']);
    closes[0]();
    await vi.waitFor(() => expect(shown()).toEqual(['Saved', 'Mail sent']));
  });

  it('replaces a refusal by the next message, even before it is shown', async () => {
    const said: string[] = [];
    create.mockImplementation(({ message }: { message: string }) => {
      let close: () => void;
      const closed = new Promise<void>(done => (close = done));
      const present = (): number => said.push(message);
      return Promise.resolve({ present, dismiss: () => close(), remove: vi.fn(), onDidDismiss: () => closed });
    });
    const refuse = (text: string): void => {
      user.showtoast(text);
      user.giveWay(text);
    };
    refuse('Enter Amount');
    await vi.waitFor(() => expect(said).toHaveLength(1));
    refuse('Enter Remark');
    refuse('Enter Amount');
    const answer = await answerToSave(user, [{ status: 'Error', message: 'The day is over' }]);
    user.showtoast(answer?.message ?? '');
    user.showtoast('Saved');
    await vi.waitFor(() => expect(said).toEqual(['Enter Amount', 'Saved']));
    user.showtoast('Mail sent');
    await new Promise(done => setTimeout(done, 20));
    expect(said).toHaveLength(2);
  });

  it('treats a null response as an empty list', async () => {
    expect(await answerOf(user, [null], vi.fn())).toEqual([]);
    expect(user.netstatus).toBe('');
  });

  it('Retry repeats only the requests that still fail, and each only once', async () => {
    const [load, other, save] = [vi.fn(), vi.fn(), vi.fn()];
    await answerOf(user, failure, load);
    await answerOf(user, failure, load);
    await answerOf(user, failure, other);
    await answerToSave(user, failure, save);
    await answerOf(user, [['rows']], other);
    expect(user.netstatus).toBe('NOT CONNECTED');
    user.retryFailed();
    expect([load, other, save].map(again => again.mock.calls.length)).toEqual([1, 0, 1]);
    expect(user.netstatus).toBe('');
  });

  it('Retry stays if a late failure arrives after the network is back', async () => {
    const [load, late] = [vi.fn(), vi.fn()];
    vi.useFakeTimers();
    await answerOf(user, failure, load);
    const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(true);
    await answerOf(user, failure, late);
    await vi.advanceTimersByTimeAsync(5000);
    vi.useRealTimers();
    online.mockRestore();
    expect(user.netstatus).toBe('NOT CONNECTED');
    user.retryFailed();
    expect([load, late].map(again => again.mock.calls.length)).toEqual([1, 1]);
  });

  it('Retry for missing data also repeats the failed save of an offline user', async () => {
    user.live_offline = 'OFFLINE';
    const [load, save] = [vi.fn(), vi.fn()];
    vi.useFakeTimers();
    await answerOf(user, failure, load);
    await answerToSave(user, failure, save);
    await vi.advanceTimersByTimeAsync(5000);
    vi.useRealTimers();
    expect(user.netstatus).toBe('');
    user.retryFailed();
    expect([load, save].map(again => again.mock.calls.length)).toEqual([1, 1]);
  });

  it('Retry on a page does not repeat the failures of a dialog', async () => {
    const [load, save] = [vi.fn(), vi.fn()];
    await answerOf(user, failure, load);
    const restore = user.setFailuresAside();
    expect(user.netstatus).toBe('');
    await answerToSave(user, failure, save);
    restore();
    user.retryFailed();
    expect([load, save].map(again => again.mock.calls.length)).toEqual([1, 0]);
  });

  describe('Retry of a failed save', () => {
    const page = `<a>Tab</a><button><i>Tab</i></button><select></select><table><tr tabindex="0"><td>Row</td></tr></table>
      <input type="checkbox" /><input /><p>Text</p><button id="save">Save</button><ion-alert><button>Yes</button></ion-alert>
      <app-network-banner><button>Retry</button></app-network-banner>`;
    const fire = (selector: string, event: Event): unknown => document.querySelector(selector)?.dispatchEvent(event);
    const tap = (selector: string) => () => fire(selector, new MouseEvent('click', { bubbles: true, composed: true }));
    const press = (selector: string, key: string) => () =>
      fire(selector, new KeyboardEvent('keydown', { key, bubbles: true }));

    it.each<[what: string, act: () => unknown, stays: boolean]>([
      ['ends after a tap on a link', tap('a'), false],
      ["ends after a tap on a button's icon", tap('i'), false],
      ['ends after a tap on a selection list', tap('select'), false],
      ['ends after a tap on a row', tap('td'), false],
      ['ends after Enter on a row', press('tr', 'Enter'), false],
      ['ends after a tap on a checkbox', tap('input'), false],
      ['ends after typing', () => fire('input + input', new InputEvent('input', { bubbles: true })), false],
      ['ends after Back', () => window.dispatchEvent(new PopStateEvent('popstate')), false],
      ['stays after a tap into a text field', tap('input + input'), true],
      ['stays after a tap on plain text', tap('p'), true],
      ['stays after another key on a row', press('tr', 'ArrowDown'), true],
      ['stays after a tap in an alert', tap('ion-alert button'), true],
      ['stays after a tap on the banner itself', tap('app-network-banner button'), true],
    ])('%s', async (_, act, stays) => {
      document.body.innerHTML = page;
      const [save, load, next] = [vi.fn(), vi.fn(), vi.fn()];
      await answerOf(user, failure, load);
      await answerToSave(user, failure, save);
      act();
      user.retryFailed();
      expect([load, save].map(again => again.mock.calls.length)).toEqual([1, Number(stays)]);
      // A Save may send several requests. What the user does during the first also affects the Retry of the next one.
      tap('#save')();
      const first = answerToSave(user, Promise.resolve({}), next);
      act();
      await first;
      tap('ion-alert button')();
      await answerToSave(user, failure, next);
      expect(user.canRetry).toBe(stays);
      document.body.innerHTML = '';
    });
  });

  it('Retry stays after a double tap on Save', async () => {
    document.body.innerHTML = '<button>Save</button>';
    const tap = (): void => document.querySelector('button')?.click();
    tap();
    const late = new Promise((_, fail) => setTimeout(fail));
    const saved = answerToSave(user, late, vi.fn());
    tap();
    await saved;
    expect(user.canRetry).toBe(true);
    document.body.innerHTML = '';
  });

  it('Retry does nothing for a page that the user has left', async () => {
    const [load, save] = [vi.fn(), vi.fn()];
    const asked = [answerOf(user, failure, load), answerToSave(user, failure, save)];
    history.pushState(null, '', '/elsewhere');
    await Promise.all(asked);
    user.retryFailed();
    expect([load, save].map(again => again.mock.calls.length)).toEqual([0, 0]);
  });
});

it("a page's request that fails behind a dialog can be repeated once the dialog is closed", async () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), NewestRequest] });
  const user = TestBed.inject(UserService);
  const request = TestBed.inject(NewestRequest);
  const close = user.setFailuresAside();
  request.ask(from(failure), vi.fn());
  await vi.waitFor(() => expect(request.failed).toBeDefined());
  expect(user.lacksAnswers).toBe(false);
  close();
  expect(user.lacksAnswers).toBe(true);
});
